import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import type { Theme } from '@/design/foundation/theme/theme'
import { ConfigurationEditType, getConfigurationEditType } from '@/unit/menus/editTypes'
import { type ConfigurationItem, toInteger } from '@/unit/menus/listItem'
import type { WriteStatus } from './useWriteStatus'

/** Of every box and button in a row. */
export const CONTROL_HEIGHT = 34

/** The room at the end of every row for its status mark. */
export const MARK_SIZE = 32

/** Of most rows, at least. */
export const ROW_HEIGHT = 42

/** The least height: a label that wraps makes its row higher. */
export function getRowHeight(item: ConfigurationItem): number {
  return getConfigurationEditType(item) === ConfigurationEditType.Action ? 50 : ROW_HEIGHT
}

export function indentOf(item: ConfigurationItem): string {
  return `${(toInteger(item.ind) || 0) * 16}px`
}

/** A control that takes all the room, and after it a status mark or the like. */
export const ControlLine = styled(Div)`
  position: relative;
  display: grid;
  grid-template-columns: minmax(0, 1fr) ${MARK_SIZE}px;
  align-items: center;
  column-gap: ${({ theme }) => theme.spacing.xxs}px;
  width: 100%;
`

/** The colour of a control's border during a mark. */
export function markColor(status: WriteStatus, { palette }: Theme): string | undefined {
  if (status === 'succeeded') return palette.success.main
  return status === 'failed' ? palette.error.main : undefined
}

/** The end of a row, of one width in all rows so that the values stand in a column. */
export const EditorArea = styled(Div)<{ $isNarrow?: boolean }>`
  flex: none;
  width: ${({ $isNarrow }) => ($isNarrow ? 'clamp(120px, 25%, 240px)' : 'clamp(190px, 45%, 420px)')};
  max-width: 60%;
`
