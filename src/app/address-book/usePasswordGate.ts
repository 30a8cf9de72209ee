import { useNotices } from '@/runtime/hooks/useNotices'
import { checkAddressBookPassword } from '@/unit/address-book/passwords'
import { ENTER_BOOK_PASSWORD, type PasswordQuestion, useAskForPassword } from './usePasswordPrompt'

interface GateOptions {
  question?: PasswordQuestion
  /** The key of the text that tells of the action's success. */
  success?: string
}

/** Gives a call that runs an action once the user has typed the address-book password. */
export function usePasswordGate(afterAction: () => void) {
  const askForPassword = useAskForPassword()
  const { showSuccess } = useNotices()

  return (
    action: (addressBookPassword: string) => void,
    { question = ENTER_BOOK_PASSWORD, success }: GateOptions = {},
  ) =>
    askForPassword(question, (typed) => {
      action(checkAddressBookPassword(typed))
      afterAction()
      if (success) showSuccess(success)
    })
}
