/*
 * Shows the text of a certificate that is read through the request cache, and puts a reset on the
 * dialog's action button. The reset generates a self-signed certificate and then refreshes the
 * read, so the text area falls back to its loading text before it shows the new outcome. A failed
 * read is told in the text area itself, a failed reset in an alert above it.
 */
import { useId } from 'react'
import { Alert } from '@/design/foundation/feedback/Alert'
import { styled } from '@/design/foundation/styling/styled'
import { Heading5 } from '@/design/foundation/text/Headings'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import {
  generateSelfSignedCertificate,
  readCertificateFile,
} from '@/unit/certificates/certificates'
import type { LoginUser } from '@/unit/session/user'
import { useActionButton } from './browserCertificateTabs'

const RESET_FAILED = 'An error occurred during reset'

/**
 * User and URL are both part of the key, so another login or another address has an entry of its
 * own.
 */
export function certificateKey(user: LoginUser | null, url: string) {
  return ['read_cert', user, url] as const
}

export function CurrentCertificateInfo() {
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const labelId = useId()
  const certificate = usePoll(user && certificateKey(user, url), readCertificateFile, {
    skipsRetries: true,
  })
  const reset = useUserCommand(
    async () => {
      await generateSelfSignedCertificate(user, url)
      // This comes after the generation, so that the new certificate is read and not the old one.
      // A failed generation throws before it and leaves the read as it was.
      await certificate.refresh()
    },
    { failureNotice: false, noticeAfterLeaving: RESET_FAILED },
  )
  useActionButton(reset.isRunning ? 'Resetting..' : 'Reset to default', reset.isRunning, reset.run)

  // What is held from an earlier read may have been replaced since.
  const outcome = certificate.error ? 'Error occurred loading file' : certificate.data
  // Undefined here is what brings up the loading text below. An empty certificate would stay
  // empty, since ?? replaces only null and undefined.
  const text = certificate.isRefreshing ? undefined : outcome

  return (
    <>
      {Boolean(reset.error) && (
        <Alert type="error" testId="error-Alert" closable message={RESET_FAILED} />
      )}
      <Heading5 id={labelId} testId="browserCertificate-currentCertificate-label" m={0}>
        Current certificate
      </Heading5>
      <CertificateText role="region" aria-labelledby={labelId} tabIndex={0}>
        {text ?? 'Loading...'}
      </CertificateText>
    </>
  )
}

const CertificateText = styled('pre')`
  box-sizing: border-box;
  flex: 0 1 380px;
  margin: ${({ theme }) => theme.spacing.xs}px 0 0;
  padding: ${({ theme }) => theme.spacing.xs}px;
  overflow: auto;
  border: 1px solid ${({ theme }) => theme.palette.divider};
  background: ${({ theme }) => theme.palette.common.bg};
  font: 12px / 1.5 ui-monospace, Consolas, monospace;
`
