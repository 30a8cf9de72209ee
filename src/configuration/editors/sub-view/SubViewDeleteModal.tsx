/*
 * Asks whether a calculation may be deleted, and reads its table to find the row that does it.
 * Confirming stays disabled until that read has given a usable row; then the write goes to the
 * caller, which runs it.
 */
import { useTranslation } from 'react-i18next'
import { Span } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { ConfirmDialog } from '../../rows/ConfirmDialog'
import { useSubView } from './useSubView'

interface SubViewDeleteModalProps {
  item: ConfigurationItem
  unit: UnitRecord
  /** Is handed the write that deletes. */
  onConfirm: (write: () => Promise<unknown>) => void
  onClose: () => void
}

/** A calculation is deleted by the function of the first row on the first tab of its table. */
export function SubViewDeleteModal({ item, unit, onConfirm, onClose }: SubViewDeleteModalProps) {
  const { t } = useTranslation()
  const theme = useTheme()
  const { list, isStale, hasFailed, getItemIsAuthorized, remove } = useSubView(item, unit, {})

  // A stale list may belong to a former opening, so its first row must not be written.
  const isRead = list !== undefined && !isStale && !hasFailed
  const first = isRead ? list.items[0] : undefined
  const write =
    list && first && first.ef !== '0' && getItemIsAuthorized(first)
      ? () => remove(first, list)
      : undefined
  // While the read is under way this is false, and the plain question shows with its button
  // disabled. A table read as empty, or whose first row has ef '0', gives t4265.
  const obstacle = hasFailed ? t('t66') : isRead && !write && t('t4265')

  return (
    <ConfirmDialog
      isOpen
      testId="sub-view-delete"
      isConfirmDisabled={!write}
      onConfirm={() => write && onConfirm(write)}
      onClose={onClose}
    >
      <Span display="block" mb={spacingPx(theme).xs} fontWeight={theme.typography.fontWeightBold}>
        {t('t4264', { name: [item.name?.trim(), item.value].filter(Boolean).join(', ') })}
      </Span>
      {obstacle ? (
        <Span role="alert" color={theme.palette.error.main}>
          {obstacle}
        </Span>
      ) : (
        t('t186')
      )}
    </ConfirmDialog>
  )
}
