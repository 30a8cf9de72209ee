import type { CsvRow } from '@/lib/csv'
import { XmlAction } from '../wire/vocabulary'
import { requestAndDownloadCsv } from './csvFiles'

/** Rows with applicationname, applicationversion, logmessage, eventtypedesc and logtimestamp. */
export function fetchDiagnosticsLog([, user, password, lang, url]: readonly [
  label: string,
  user: string | undefined,
  password: string | undefined,
  lang: string | undefined,
  url: string,
]): Promise<CsvRow[]> {
  const action = XmlAction.EXPORT_DIAGNOSTIC
  return requestAndDownloadCsv({ url, user, password, lang, action, offset: 0 })
}
