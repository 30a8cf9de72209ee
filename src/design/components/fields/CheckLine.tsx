import { ControlledCheckbox } from '../../foundation/inputs/Checkbox'
import { styled } from '../../foundation/styling/styled'

interface CheckLineProps {
  id?: string
  name: string
  label: string
  checked: boolean
  indeterminate?: boolean
  disabled?: boolean
  testId?: string
  onChange: (isChecked: boolean) => void
}

/** A check box whose whole line can be tapped. */
export function CheckLine({ label, onChange, ...box }: CheckLineProps) {
  return (
    <Line $isDisabled={box.disabled}>
      <ControlledCheckbox {...box} onChange={() => onChange(!box.checked)} />
      {label}
    </Line>
  )
}

const Line = styled('label')<{ $isDisabled?: boolean }>`
  display: flex;
  align-items: center;
  gap: ${({ theme }) => theme.spacing.sm}px;
  min-height: 40px;
  padding: 0 ${({ theme }) => theme.spacing.sm}px;
  color: ${({ theme, $isDisabled }) => theme.palette.text[$isDisabled ? 'disabled' : 'primary']};
  cursor: ${({ $isDisabled }) => ($isDisabled ? 'not-allowed' : 'pointer')};
`
