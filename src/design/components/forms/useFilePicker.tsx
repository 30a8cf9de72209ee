import { type ChangeEvent, useRef } from 'react'

interface FilePickerOptions {
  /** As the attribute of that name: ".json", ".pem,.crt". */
  accept?: string
  multiple?: boolean
  /** Not called when the user cancels. */
  onPick: (files: [File, ...File[]]) => void
  testId?: string
}

/** The browser's file chooser. Draw `input` anywhere, and call `open` from a click or a key. */
export function useFilePicker({ accept, multiple, onPick, testId }: FilePickerOptions) {
  const ref = useRef<HTMLInputElement>(null)

  function report({ target }: ChangeEvent<HTMLInputElement>) {
    const [first, ...others] = target.files ?? []
    // Or choosing the same file again, after a failed import, would report nothing.
    target.value = ''
    if (first) onPick([first, ...others])
  }

  return {
    open: () => ref.current?.click(),
    input: (
      <input
        hidden
        type="file"
        data-testid={testId}
        {...{ ref, accept, multiple }}
        onChange={report}
      />
    ),
  }
}
