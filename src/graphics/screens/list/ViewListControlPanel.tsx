/*
 * Draws the bar with the button for a new view and, if at least one listed view is an old unit
 * view, a note beside it. The button opens a dialog that is loaded in a chunk of its own. Once a
 * view is stored, the dialog calls the refresh of the list that the caller passed in.
 */
import { useTranslation } from 'react-i18next'
import { CommandBar } from '@/design/foundation/buttons/CommandBar'
import { Alert } from '@/design/foundation/feedback/Alert'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { useModal } from '@/runtime/modals/useModal'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { MAX_LOCAL_VIEWS } from '@/unit/graphics/constants'
import { isOldUnitView } from '@/unit/graphics/viewList'
import { useLocalGraphicFiles } from '../../core/files/useLocalGraphicFiles'
import type { ViewList } from './useViewList'

const NewViewModal = lazyComponent(
  async () => (await import('../new-view/NewViewModal')).NewViewModal,
)

export function ViewListControlPanel({ list }: { list: ViewList }) {
  const { t } = useTranslation()
  const { typography, shape } = useTheme()
  // Before the file data is there this is NaN, and a comparison of NaN with the limit is false, so
  // an unknown count is not taken for a reached limit.
  const localCount = Number(useLocalGraphicFiles().vizFileData?.total_files)
  const [openNewView] = useModal(NewViewModal, { onStored: list.refresh })

  const add = {
    key: 'add',
    text: t('t2209'),
    iconProps: { glyph: ICON.ADD, size: 32 },
    testId: 'add-view-button',
    disabled: list.isLoading && localCount >= MAX_LOCAL_VIEWS,
    styles: { root: { flex: 'none' } },
    onClick: openNewView,
  }
  const note = {
    key: 'note',
    onRender: () => (
      <Alert
        type="info"
        message={`${t('t3885')}'`}
        props={{ icon: { glyph: ICON.INFO_CIRCLE, size: 16 } }}
        styles={{ root: { ...NOTE, fontSize: typography.fontSizeSmall } }}
      />
    ),
  }
  // The automatic height lets the bar grow when the note wraps, while the minimum on the left side
  // keeps the usual height when there is only the button.
  return (
    <CommandBar
      testId="graphs-control-panel"
      items={list.views.some(isOldUnitView) ? [add, note] : [add]}
      styles={{ root: { height: 'auto' }, leftSide: { minHeight: shape.commandBarHeight } }}
    />
  )
}

const NOTE = {
  alignSelf: 'center',
  minHeight: 'auto',
  border: 'none',
  m: '4px',
  mb: '4px',
  py: '6px',
}
