import { useRef, useState } from 'react'
import { FormProvider, useForm } from 'react-hook-form'
import { useSWRConfig } from 'swr'
import { FileInput } from '@/design/components/forms/FileInput'
import { Button } from '@/design/foundation/buttons/Button'
import { Alert } from '@/design/foundation/feedback/Alert'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { isDesktopPackage } from '@/runtime/settings/settings'
import {
  describeUploadFailure,
  UPLOAD_FAILED,
  uploadCertificateFile,
} from '@/unit/certificates/certificates'
import { useActionButton } from './browserCertificateTabs'
import { certificateKey } from './CurrentCertificateInfo'

/** The file that an upload sent, and why it failed if it did. */
interface Outcome {
  file: File
  failure?: string
}

export function CertificateUploadForm() {
  const { md } = spacingPx(useTheme())
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const { mutate } = useSWRConfig()
  const formRef = useRef<HTMLFormElement>(null)
  const form = useForm<{ file: File | '' }>({ defaultValues: { file: '' } })
  const chosen = form.watch('file')
  const [outcome, setOutcome] = useState<Outcome>()
  const { run, isRunning } = useUserCommand(
    (file: File) => {
      setOutcome(undefined)
      return uploadCertificateFile(file, user, url)
    },
    {
      onSuccess(_, file) {
        setOutcome({ file })
        // The user may be on the first tab by now, with the former certificate. It shows a failed read.
        void mutate(certificateKey(user, url), undefined)
      },
      onFailure: (error, file) => setOutcome({ file, failure: describeUploadFailure(error) }),
      failureNotice: false,
      noticeAfterLeaving: UPLOAD_FAILED,
    },
  )
  const submit = form.handleSubmit(({ file }) => file && run(file))
  useActionButton(isRunning ? 'Uploading...' : 'Upload', isRunning, submit)

  return (
    <FormProvider {...form}>
      <form data-testid="browser-certificate-upload-form" ref={formRef} onSubmit={submit}>
        {/* Above another file's name, "successful" would be taken for that file's outcome. */}
        {outcome?.file === chosen && <OutcomeAlert {...outcome} />}
        <Div inert={isRunning}>
          <FileInput name="file" accept=".pem" formRef={formRef} />
        </Div>
        <Button
          testId="browserCertificate-remove-button"
          variant="tertiary"
          block
          keepsFocus
          mt={md}
          disabled={!chosen || isRunning}
          onClick={() => form.reset()}
        >
          Remove selected file
        </Button>
      </form>
    </FormProvider>
  )
}

function OutcomeAlert({ failure }: Outcome) {
  if (failure) return <Alert type="error" testId="error-Alert" closable message={failure} />

  // A new window makes a new connection, and so meets the new certificate.
  const reload = () => window.open(`https://${location.host}/index.html`, '_blank', 'noopener')
  const message = (
    <Div display="flex" alignItems="center" justifyContent="space-between" style={{ gap: 8 }}>
      Certificate upload is successful.
      {!isDesktopPackage && (
        <Button testId="reloadButton" variant="secondary" size="small" flex="none" onClick={reload}>
          Reload
        </Button>
      )}
    </Div>
  )
  return <Alert type="success" testId="success-Alert" message={message} />
}
