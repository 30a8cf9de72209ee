import { useTranslation } from 'react-i18next'
import { Spinner } from '@/design/foundation/feedback/Spinner'
import { Tooltip } from '@/design/foundation/feedback/Tooltip'
import { ControlledCheckbox } from '@/design/foundation/inputs/Checkbox'
import { styled } from '@/design/foundation/styling/styled'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'

export interface ChoiceRow<File> {
  name: string
  /** Absent while it is being read. */
  file?: File
  /** A picture's address. */
  thumbnail?: string
  /** Why it cannot be chosen. */
  refusal?: string
}

interface ChoiceListProps<File> {
  rows: readonly ChoiceRow<File>[]
  /** In the order of ticking. */
  chosen: readonly File[]
  onChange: (chosen: File[]) => void
  thumbnailSize?: number
}

/** For an alert above the list: OK may be pressed with the list scrolled to its end. */
export const STAYS_IN_VIEW = { root: { position: 'sticky', top: 0, zIndex: 1 } } as const
const WHOLE_ROW = { root: { display: 'block' } }

/** Files to tick, under a box that ticks them all. */
export function ChoiceList<File>(props: ChoiceListProps<File>) {
  const { rows, chosen, onChange, thumbnailSize = 65 } = props
  const { t } = useTranslation()
  const offered = rows.flatMap(({ file, refusal }) => (file && !refusal ? [file] : []))
  const isComplete = offered.length > 0 && rows.every(({ file }) => file)
  const hasAll = isComplete && chosen.length === offered.length

  function toggle(file: File) {
    onChange(chosen.includes(file) ? chosen.filter((other) => other !== file) : [...chosen, file])
  }

  return (
    <>
      <Line $isDisabled={!isComplete}>
        <ControlledCheckbox
          checked={hasAll}
          indeterminate={chosen.length > 0 && !hasAll}
          disabled={!isComplete}
          onChange={() => onChange(hasAll ? [] : offered)}
        />
        <Name as="strong">{t('t3154')}</Name>
      </Line>
      {rows.map(({ name, file, thumbnail, refusal }, position) => (
        <Tooltip key={position} message={refusal} disableToolTip={!refusal} styles={WHOLE_ROW}>
          <Line $isDisabled={!file || Boolean(refusal)}>
            <ControlledCheckbox
              checked={Boolean(file && chosen.includes(file))}
              disabled={!file || Boolean(refusal)}
              onChange={() => file && toggle(file)}
            />
            <Name>{name.replace('html/', '')}</Name>
            {thumbnail && <Thumbnail $size={thumbnailSize} src={thumbnail} alt="" />}
            {!file && (
              <Thumbnail as="div" $size={thumbnailSize}>
                <Spinner size={SpinnerSize.small} />
              </Thumbnail>
            )}
          </Line>
        </Tooltip>
      ))}
    </>
  )
}

const Line = styled('label')<{ $isDisabled: boolean }>`
  display: flex;
  align-items: center;
  gap: ${({ theme }) => theme.spacing.sm}px;
  box-sizing: border-box;
  min-height: 44px;
  padding: ${({ theme }) => `${theme.spacing.xxs}px ${theme.spacing.sm}px`};
  border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
  color: ${({ theme, $isDisabled }) => theme.palette.text[$isDisabled ? 'secondary' : 'primary']};
  cursor: ${({ $isDisabled }) => ($isDisabled ? 'not-allowed' : 'pointer')};
`

const Name = styled('span')`
  flex: 1;
  overflow-wrap: anywhere;
`

const Thumbnail = styled('img')<{ $size: number }>`
  display: grid;
  place-content: center;
  flex: none;
  width: ${({ $size }) => $size}px;
  height: ${({ $size }) => $size}px;
  object-fit: contain;
`
