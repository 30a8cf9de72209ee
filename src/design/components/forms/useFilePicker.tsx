import { type ChangeEvent, useRef } from 'react'
import { findAppleDevice } from '@/lib/appleDevice'

interface FilePickerOptions {
  /** As in ".json" or ".pem,.crt". No more than a hint: judge the file that comes. */
  accept?: string
  multiple?: boolean
  /** Not called when the user cancels. */
  onPick: (files: [File, ...File[]]) => void
  testId?: string
}

const PICTURES_ALONE = /^(\.(png|jpe?g|gif|svg),?)+$/

/** The browser's file chooser. Draw `input` anywhere, and call `open` from a click or a key. */
export function useFilePicker({ accept, multiple, onPick, testId }: FilePickerOptions) {
  const ref = useRef<HTMLInputElement>(null)

  function report({ target }: ChangeEvent<HTMLInputElement>) {
    const [first, ...others] = target.files ?? []
    // Or choosing the same file again, after a failed import, would report nothing.
    target.value = ''
    if (first) onPick([first, ...others])
  }

  // iPhones and iPads let nobody choose a file whose ending they do not know, such as ".spk". Pictures
  // they know, and they turn their own photographs into a kind that is asked for.
  const isHarmful = findAppleDevice() && !PICTURES_ALONE.test(accept ?? '')

  return {
    open: () => ref.current?.click(),
    input: (
      <input
        hidden
        type="file"
        data-testid={testId}
        {...{ ref, multiple }}
        accept={isHarmful ? undefined : accept}
        onChange={report}
      />
    ),
  }
}
