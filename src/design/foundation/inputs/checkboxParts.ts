import { css, type Interpolation } from 'styled-components'
import { focusRing } from '../keyboard/focusRing'
import { styled } from '../styling/styled'
import type { Theme } from '../theme/theme'

type Part = 'root' | 'checkboxInput' | 'checkboxSpan'

interface CheckboxState {
  checked?: boolean
  indeterminate?: boolean
  /** The mixed mark is a bar instead of a square. */
  dashedIndeterminate?: boolean
  disabled?: boolean
}

export interface CheckboxLook extends CheckboxState {
  styles?: { [Name in Part]?: (state: CheckboxState & { theme: Theme }) => Interpolation<object> }
}

type PartProps = { $look: CheckboxLook; theme: Theme }

export const CheckboxRoot = styled('span')<{ $look: CheckboxLook }>`
  position: relative;
  display: inline-block;
  line-height: 1;
  white-space: nowrap;
  vertical-align: middle;
  outline: none;
  ${callerRules('root')}
`

export const CheckboxInput = styled('input')<{ $look: CheckboxLook }>`
  position: absolute;
  inset: 0;
  z-index: 1;
  width: 100%;
  height: 100%;
  margin: 0;
  opacity: 0;
  cursor: pointer;
  &:disabled {
    cursor: not-allowed;
  }
  &:enabled:is(:hover, :focus) + span {
    border-color: ${({ theme }) => theme.palette.primary.main};
  }
  &:focus-visible + span {
    ${focusRing(1)}
  }
  ${callerRules('checkboxInput')}
`

export const CheckboxBox = styled('span')<{ $look: CheckboxLook }>`
  position: relative;
  display: block;
  box-sizing: border-box;
  width: 16px;
  height: 16px;
  border: 1px solid ${({ theme }) => theme.palette.grey[60]};
  border-radius: 2px;
  transition: border-color 0.15s;
  ${fill}
  ${mark}
  ${callerRules('checkboxSpan')}
`

export const CheckboxCircle = styled('span')<{ $look: CheckboxLook }>`
  display: block;
  padding: 8px 8px 8px 7px;
  font-size: ${({ theme }) => theme.typography.fontSizeLarge};
  line-height: 10px;
  text-transform: uppercase;
  color: ${({ $look, theme: { palette } }) =>
    $look.checked && !$look.disabled ? palette.common.white : palette.primary.main};
  border: 1px solid ${({ theme }) => theme.palette.primary.main};
  border-radius: 50%;
  ${fill}
  ${callerRules('checkboxSpan')}
`

function fill({ $look, theme: { palette } }: PartProps) {
  if (!$look.disabled && !$look.checked) return `background: ${palette.common.white};`
  const color = $look.disabled ? palette.action.disabledBackground : palette.primary.main
  return `background: ${color}; border-color: ${color};`
}

function mark({ $look, theme: { palette } }: PartProps) {
  const { checked, indeterminate, dashedIndeterminate, disabled } = $look
  if (!checked && !indeterminate) return ''
  const tick = css`
    top: 42%;
    width: 5px;
    height: 9px;
    border: solid ${disabled ? palette.action.disabled : palette.common.white};
    border-width: 0 2px 2px 0;
    border-radius: 2px;
    transform: translate(-50%, -50%) rotate(45deg);
  `
  const mixed = css`
    top: 50%;
    width: 70%;
    height: ${dashedIndeterminate ? '25%' : '70%'};
    background: ${disabled ? palette.action.disabled : palette.primary.main};
    transform: translate(-50%, -50%);
  `
  return css`
    &::after {
      content: '';
      position: absolute;
      left: 50%;
      box-sizing: border-box;
      ${checked ? tick : mixed}
    }
  `
}

function callerRules(part: Part) {
  return ({ $look, theme }: PartProps) => $look.styles?.[part]?.({ ...$look, theme })
}
