import { useLayoutEffect } from 'react'
import type { ButtonProps } from '@/design/foundation/buttons/Button'
import { usePublishedButtons } from '@/runtime/modals/usePublishedButtons'

export interface DialogButton {
  text: string
  variant: 'primary' | 'secondary'
  disabled?: boolean
  toolTip?: string
  onClick: () => void
}

/** Puts the buttons into the dialog's bar for as long as the calling screen shows. */
export function useDialogButtons(
  setButtonProps: (buttons: DialogButton[]) => void,
  buttons: readonly DialogButton[],
) {
  usePublishedButtons(setButtonProps, buttons)
  useLayoutEffect(() => () => setButtonProps([]), [setButtonProps])
}

/** The bar has room for two. */
export function toActionButtons(buttons: readonly DialogButton[]): ButtonProps[] | undefined {
  if (buttons.length === 0 || buttons.length > 2) return undefined
  return buttons.map(({ text, toolTip, ...button }) => ({
    ...button,
    children: text,
    toolTip: toolTip ? { message: toolTip } : undefined,
  }))
}
