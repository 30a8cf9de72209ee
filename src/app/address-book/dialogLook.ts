import type { ModalProps } from '@/design/foundation/modal/Modal'

/** What the dialogs that open over the address book have in common. */
export const SMALL_DIALOG = {
  style: { content: { width: 350, maxWidth: '100%' } },
  styles: { actionsContainer: { pt: 0, pb: 3 } },
} satisfies Partial<ModalProps>
