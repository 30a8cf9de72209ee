import { binaryStringToText } from '@/lib/base64'
import { type CsvRow, parseCsv } from '@/lib/csv'
import { credentialsOf, type LoginUser } from '../session/user'
import { XmlAction } from '../wire/vocabulary'
import { type FileRequest, requestAndDownloadFile } from './download'

export async function requestAndDownloadCsv(
  request: Omit<FileRequest, 'items' | 'decodeFile'>,
): Promise<CsvRow[]> {
  const { fileContent } = await requestAndDownloadFile({ ...request, decodeFile: false })
  return parseCsv(binaryStringToText(fileContent))
}

/** The device files of the package last uploaded, or the installed ones: filename, date, size. */
export function fetchEdfVersions(url: string, user: LoginUser | null, ofUploadedPackage: boolean) {
  return requestAndDownloadCsv({
    url,
    ...credentialsOf(user),
    action: XmlAction.EXPORT_EDF_VERSIONS,
    attributes: { installed: ofUploadedPackage ? '0' : '1' },
  })
}
