import type { ConfigurationItem } from './listItem'

// The unit tells of a download to its network nodes only through two rows of the list.

const HEADER_ROW_COUNT = 5
/** The unit may need until the second poll to show that it has begun. */
const POLLS_TO_BEGIN = 2

export type DownloadWatch =
  | { stage: 'waiting'; polls: number }
  | { stage: 'inProgress'; lines: readonly [string, string] }
  | { stage: 'complete' }

export const NEW_DOWNLOAD_WATCH: DownloadWatch = { stage: 'waiting', polls: 0 }

/** `rows` must come from a poll that started after the unit had accepted the download. */
export function watchDownload(
  watch: DownloadWatch,
  rows: readonly ConfigurationItem[],
): DownloadWatch {
  if (watch.stage === 'complete') return watch
  const [first = '', second = ''] = rows.slice(3, 5).map(({ name }) => name?.trim())
  if (first && second) return { stage: 'inProgress', lines: [first, second] }

  if (watch.stage === 'inProgress') {
    // A reply without the two rows says nothing about them.
    return rows.length < HEADER_ROW_COUNT ? watch : { stage: 'complete' }
  }
  const polls = watch.polls + 1
  return polls < POLLS_TO_BEGIN ? { stage: 'waiting', polls } : { stage: 'complete' }
}

/** Only the first page is sure to begin with the header, which holds the download's two rows. */
export function mergeNetworkNodeHeaderRows(
  firstPage: readonly ConfigurationItem[],
  rows: readonly ConfigurationItem[],
  page: string,
): readonly ConfigurationItem[] {
  const header = firstPage.slice(0, HEADER_ROW_COUNT)
  if (header.length === 0 || rows.length === 0 || !(Number(page) > 0)) return rows

  const startsWithHeader =
    Math.max(header.length, rows.length) >= HEADER_ROW_COUNT &&
    rows.slice(0, HEADER_ROW_COUNT).every(({ name }, at) => header[at] && name === header[at].name)
  if (startsWithHeader) return rows
  return [
    ...header,
    ...rows.map((row) => ({ ...row, li: String(Number(row.li) + HEADER_ROW_COUNT) })),
  ]
}
