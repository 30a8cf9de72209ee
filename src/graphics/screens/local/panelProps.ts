/*
 * Types the props shared by the command bar and the row list, taking the listing's type from the
 * hook so that they follow its changes.
 */
import type { LocalFileAccess } from '@/unit/graphics/files/localFiles'
import type { useLocalGraphicFiles } from '../../core/files/useLocalGraphicFiles'

export interface LocalPanelProps {
  listing: ReturnType<typeof useLocalGraphicFiles>
  access: LocalFileAccess
}
