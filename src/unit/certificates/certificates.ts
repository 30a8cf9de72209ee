/*
 * Asks the unit for its certificate, a self-signed one or a signing request by way of
 * `requestFile`, and uploads a certificate with a command of its own. Both ways send the user's
 * credentials. Failures are not caught here: the caller gets them, and can turn those of an upload
 * into a text with `describeUploadFailure`.
 */
import { binaryStringToBytes, readFileAsBase64 } from '@/lib/base64'
import { saveFile } from '@/lib/saveFile'
import { requestAndDownloadFile } from '../files/download'
import { credentialsOf, type LoginUser } from '../session/user'
import type { XmlItem } from '../wire/buildXml'
import { sendXmlCommand } from '../wire/command'
import { TRANSFER_TIME_LIMIT_MS } from '../wire/timeLimit'
import { XmlAction, XmlTag } from '../wire/vocabulary'
import { isXmlError } from '../wire/xmlError'

/** The certificate that the unit presents to browsers, as PEM text. */
export async function readCertificateFile([, user, url]: readonly [
  label: string,
  user: LoginUser | null,
  url: string,
]): Promise<string> {
  return (await requestFile(XmlAction.READ_CERT_FILE, user, url)).fileContent
}

/**
 * The file in the reply is dropped; waiting for it lets a failure reach the caller.
 */
export async function generateSelfSignedCertificate(user: LoginUser | null, url: string) {
  await requestFile(XmlAction.GENERATE_SSC_FILE, user, url)
}

/** Saves a signing request for the unit's key. `country` is the ISO code. */
export async function generateCsrFile(
  company: string,
  domain: string,
  country: string,
  ip: string,
  user: LoginUser | null,
  url: string,
) {
  const { fileName, fileContent } = await requestFile(XmlAction.GENERATE_CSR_FILE, user, url, [
    { tag: XmlTag.ORGANIZATION, value: company },
    { tag: XmlTag.COUNTRY, value: country },
    ...(domain ? [{ tag: XmlTag.DOMAIN, value: domain }] : []),
    ...(ip ? [{ tag: XmlTag.IP, value: ip }] : []),
  ])
  // A Blob made from the string itself would encode it as UTF-8 and so change each character above
  // 127.
  saveFile(new Blob([binaryStringToBytes(fileContent)], { type: 'text/plain' }), fileName)
}

/**
 * The file goes in one piece, so `offset` is already its full size.
 */
export async function uploadCertificateFile(file: File, user: LoginUser | null, url: string) {
  return sendXmlCommand({
    url,
    attributes: {
      action: XmlAction.UPLOAD_CERT_FILE,
      ...credentialsOf(user),
      done: '1',
      index: 1,
      filename: file.name,
      offset: file.size,
    },
    items: [{ tag: XmlTag.B64, value: await readFileAsBase64(file) }],
    cfg: { timeLimitMs: TRANSFER_TIME_LIMIT_MS },
  })
}

export const UPLOAD_FAILED = 'An error occurred during upload.'

const UPLOAD_REFUSALS: Record<number, string> = {
  132: 'An error occurred - certificate file is not valid.',
  133: 'An error occurred - no matching private key found.',
}

export function describeUploadFailure(error: unknown): string {
  // A known code goes before the unit's own message: 133 reads as the missing private key whatever
  // the unit says. `||` rather than `??` at the end also replaces an empty message, and the
  // `false` of an error that is no XmlError.
  return (isXmlError(error) && (UPLOAD_REFUSALS[error.code] ?? error.message)) || UPLOAD_FAILED
}

function requestFile(action: XmlAction, user: LoginUser | null, url: string, items?: XmlItem[]) {
  return requestAndDownloadFile({ url, ...credentialsOf(user), action, items })
}
