import { useState } from 'react'
import type { OpenedZip } from '@/lib/readZip'
import type { DialogButton } from './useDialogButtons'
import type { useFlpImport } from './useFlpImport'

export type ModalContentState =
  'initial' | 'import' | 'loading' | 'migration' | 'importComplete' | 'storage' | 'final' | 'error'

/** What both import dialogs tell outside their providers. */
export const NO_IMPORT = {
  modalContentState: 'initial' as ModalContentState,
  buttonProps: [] as DialogButton[],
  error: null as Error | null,
  isLoading: '',
  setModalContentState(_state: ModalContentState) {},
  setButtonProps(_buttons: DialogButton[]) {},
  setImportFile(_zip: OpenedZip) {},
  /** Leads to the error step, which shows the message as it is. */
  setError(_error: Error) {},
  okCallBack(_isConfirmed: boolean) {},
  cancelCallBack() {},
}

type ImportService = Pick<ReturnType<typeof useFlpImport>, 'error' | 'isLoading' | 'parseFile'>

/** The way through an import dialog, from the choice of a file to the list of what it holds. */
export function useImportSteps(service: ImportService, hasParsed: boolean) {
  const [chosenState, setModalContentState] = useState<ModalContentState>('initial')
  const [buttonProps, setButtonProps] = useState<DialogButton[]>([])
  const [ownError, setError] = useState<Error | null>(null)
  const error = service.error ?? ownError
  const isReading = chosenState === 'loading' || chosenState === 'migration'
  const state = isReading && hasParsed ? 'importComplete' : chosenState

  return {
    ...{ buttonProps, setButtonProps, setModalContentState, error, setError },
    modalContentState: error ? 'error' : state,
    isLoading: service.isLoading ?? '',
    setImportFile(zip: OpenedZip) {
      setModalContentState('loading')
      void service.parseFile(zip)
    },
  }
}
