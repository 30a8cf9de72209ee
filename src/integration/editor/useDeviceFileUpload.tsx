/*
 * Takes a file through a check, a possible question, the transfer and a last question about a
 * restart. One stage value drives it all, so the two dialogs are never open together. The caller
 * starts it with upload and has to render the returned dialogs, or the road stops at the first
 * question.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNotices } from '@/runtime/hooks/useNotices'
import { askBeforeClosing } from '@/runtime/routing/useLeaveGuard'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import {
  checkDeviceFileExists,
  cutIntoChunks,
  DEVICE_FILE_EXISTS,
  sendRestartApp,
  uploadDeviceFileChunks,
} from '@/unit/device-files/deviceFiles'
import { isXmlError } from '@/unit/wire/xmlError'
import { UploadExistingEdfModal, UploadResetUnitModal } from './UploadDialogs'

interface DeviceFile {
  name: string
  text: string
}

/**
 * Only 'asking' carries the file, because transfer is then started later, from the dialog. In the
 * other stages the running call holds what it needs.
 */
type Stage =
  { at: 'rest' | 'checking' | 'sending' | 'uploaded' } | { at: 'asking'; file: DeviceFile }

/**
 * The road of a file to the login unit, with its two questions. A lost session is told like any
 * failure and logs nobody out, so that the description can still be downloaded.
 */
export function useDeviceFileUpload(onFailure: (summary: string) => void) {
  const { t } = useTranslation()
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const { showError } = useNotices()
  const [stage, setStage] = useState<Stage>({ at: 'rest' })
  const rest = () => setStage({ at: 'rest' })

  // Going back to rest also ends `pending`, so a new upload can start after a failure.
  function fail(summary: string) {
    onFailure(summary)
    rest()
  }

  /** Ends with the existence check. The transfer goes on by itself, also when the editor is left. */
  async function upload(file: DeviceFile) {
    setStage({ at: 'checking' })
    try {
      // An existing file is reported by a rejection with the code DEVICE_FILE_EXISTS, so the catch
      // below also handles an ordinary outcome. Coming past this line means that nothing has to be
      // asked.
      await checkDeviceFileExists(user, url, file.name)
      // Not awaited, so the catch below does not cover it: transfer reports its failures itself.
      void transfer(file)
    } catch (error) {
      // False for an error that is no XML error, which then takes the last branch and is told as
      // it is.
      const code = isXmlError(error) && error.code
      if (code === DEVICE_FILE_EXISTS) setStage({ at: 'asking', file })
      else if (code) fail(`Check if EDF exist: Invalid XML request returned error code: ${code}`)
      else fail(`Upload EDF: ${error}`)
    }
  }

  async function transfer({ name, text }: DeviceFile) {
    setStage({ at: 'sending' })
    try {
      const { chunks, byteLength } = cutIntoChunks(text)
      const { done } = await askBeforeClosing(
        uploadDeviceFileChunks(url, user, chunks, name, byteLength),
      )
      // A call that does not throw may still have failed: only the text '1' counts as done.
      if (done === '1') setStage({ at: 'uploaded' })
      else fail(`Upload EDF: ${t('t4850')}`)
    } catch (error) {
      fail(`Upload EDF: ${error}`)
    }
  }

  // Leaves the 'uploaded' stage first, so the question closes without waiting for the unit's
  // answer.
  async function restart() {
    rest()
    if (!(await sendRestartApp(user, url))) showError('t4851')
  }

  // While the question is open `pending` stays true; at 'uploaded' it is already false, though the
  // restart question is still showing.
  const askedFile = stage.at === 'asking' ? stage.file : undefined
  return {
    upload,
    isChecking: stage.at === 'checking',
    pending: stage.at !== 'rest' && stage.at !== 'uploaded',
    dialogs: (
      <>
        <UploadExistingEdfModal
          isOpen={Boolean(askedFile)}
          fileName={askedFile?.name}
          onOk={() => askedFile && transfer(askedFile)}
          onClose={rest}
        />
        <UploadResetUnitModal isOpen={stage.at === 'uploaded'} onOk={restart} onClose={rest} />
      </>
    ),
  }
}
