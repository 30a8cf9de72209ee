import { useState } from 'react'
import { useNotices } from '@/runtime/hooks/useNotices'
import { useModal } from '@/runtime/modals/useModal'
import { lazyComponent } from '@/runtime/routing/lazyComponent'

const AddressBookPasswordPrompt = lazyComponent(
  async () => (await import('./AddressBookPasswordPrompt')).AddressBookPasswordPrompt,
)

/** Both are message keys. */
export interface PasswordQuestion {
  message: string
  buttonLabel: string
}

export const ENTER_BOOK_PASSWORD: PasswordQuestion = { message: 't3489', buttonLabel: 't74' }
export const CREATE_BOOK_PASSWORD: PasswordQuestion = { message: 't3807', buttonLabel: 't266' }

/**
 * Gives a call that asks for a password and hands it to `accept`. When that fails, the failure is
 * shown and the prompt stays open for another try. Each prompt of a sequence needs its own hook.
 */
export function useAskForPassword() {
  const prompt = usePasswordPrompt()
  const { attempt } = useNotices()

  return ({ message, buttonLabel }: PasswordQuestion, accept: (password: string) => unknown) => {
    prompt.setPromptMessage(message)
    prompt.setPromptButtonLabel(buttonLabel)
    prompt.onPromptResolve((password) =>
      attempt(async () => {
        await accept(password)
        prompt.closePasswordPrompt()
      }),
    )
    prompt.showPasswordPrompt()
  }
}

function usePasswordPrompt() {
  const [promptMessage, setPromptMessage] = useState('')
  const [promptButtonLabel, setPromptButtonLabel] = useState('t266')
  const [onResolve, setOnResolve] = useState(() => (_password: string) => {})
  const [showPasswordPrompt, closePasswordPrompt] = useModal(AddressBookPasswordPrompt, {
    onResolve,
    promptMessage,
    promptButtonLabel,
  })
  return {
    setPromptMessage,
    setPromptButtonLabel,
    onPromptResolve: (resolve: typeof onResolve) => setOnResolve(() => resolve),
    showPasswordPrompt,
    closePasswordPrompt,
  }
}
