import { useMemo, useRef, useState } from 'react'
import { inTurn } from '@/lib/inTurn'
import { toSearchText } from '@/lib/text'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import {
  type CopyPage,
  type CopyTable,
  readCopyPage,
  readCopyPages,
} from '@/unit/copy-settings/copyTable'
import type { CopyWizardStep } from '@/unit/menus/enumerations'
import { useWizardSignal } from '../../window/useWizardSignal'
import { type ReadFailure, useOnOpen, useShowReadFailure } from '../useStepRead'

interface PagedListOptions {
  failure: ReadFailure
  /** By default `failure`. */
  searchFailure?: ReadFailure
  /** A page that was shown before is not read again. */
  keepsPages?: boolean
  /** The list is short and has no page selector. */
  showsAllPages?: boolean
}

interface ListState {
  page: string
  /** Once set, the list shows all its pages, until the step is left. */
  search?: string
  /** While a search is on: all pages, or none. */
  pages: readonly CopyPage[]
  /** The last read of page "0", which has the buttons of the list. */
  firstPage?: CopyPage
  pageCount: number
  /** Counts the times that `pages` was given up; a read from before is of no use. */
  era: number
}

export type PagedList = ReturnType<typeof usePagedList>

/**
 * A list of the wizard's table, by pages or searched as a whole. Its reads and jobs go one after
 * another, so a late answer never undoes a newer change.
 */
export function usePagedList(table: CopyTable, step: CopyWizardStep, options: PagedListOptions) {
  const { failure, searchFailure = failure, keepsPages, showsAllPages } = options
  const getSignal = useWizardSignal()
  const showFailure = useShowReadFailure()
  const [state, setState] = useState<ListState>({
    page: '0',
    search: showsAllPages ? '' : undefined,
    pages: [],
    pageCount: 0,
    era: 0,
  })
  const latest = useRef(state)

  function update(patch: Partial<ListState>) {
    latest.current = { ...latest.current, ...patch }
    setState(latest.current)
  }
  const forget = () => update({ pages: [], era: latest.current.era + 1 })

  /** Nothing runs once the step has been left. */
  function enqueue(job: () => Promise<unknown>) {
    return inTurn(latest, async () => (getSignal().aborted ? undefined : job()))
  }

  /** Without `only`, all that is shown. */
  async function readPages(only?: string) {
    const { page, search, era } = latest.current
    const isWanted = () => era === latest.current.era && !getSignal().aborted
    if (!isWanted()) return
    const readsAll = search !== undefined && only === undefined
    const read = readsAll
      ? await readCopyPages(table, step, isWanted)
      : [await readCopyPage(table, step, only ?? page)]
    if (!isWanted()) return

    // A list that has become shorter must not keep its last page.
    const others = readsAll
      ? []
      : latest.current.pages.filter((held) => !read.some((one) => one.page === held.page))
    update({
      pages: [...others, ...read].sort((a, b) => Number(a.page) - Number(b.page)),
      firstPage: read.find((one) => one.page === '0') ?? latest.current.firstPage,
      pageCount: read[0]?.pageCount || latest.current.pageCount,
    })
  }

  const reading = useUserCommand((read: () => Promise<unknown>) => read(), {
    allowsOverlap: true,
    failureNotice: false,
    onFailure() {
      // What was read before may no longer be what the unit will copy.
      forget()
      showFailure(latest.current.search === undefined ? failure : searchFailure)
    },
  })
  const readIfMissing = () =>
    reading.run(() => enqueue(async () => hasShownPages(latest.current) || readPages()))
  useOnOpen(readIfMissing)

  const { page, pages } = state
  const isSearching = state.search !== undefined
  const data = useMemo(() => shownPages(pages, page, isSearching), [pages, page, isSearching])
  return {
    ...{ page, search: state.search, firstPage: state.firstPage, pageCount: state.pageCount },
    failedText: failure.text,
    poll: {
      data,
      error: data ? undefined : reading.error,
      isRefreshing: false,
      refresh: async () => void (await readIfMissing()),
    },
    choosePage(page: string) {
      if (!keepsPages) forget()
      update({ page })
      void readIfMissing()
    },
    setSearch(search: string) {
      const isFirst = latest.current.search === undefined
      update({ search })
      if (!isFirst) return
      forget()
      void readIfMissing()
    },
    /** Reads all that is shown again. Never fails. */
    reread: () => reading.run(() => enqueue(readPages)),
    enqueue,
    forget,
    /** For a job in the queue. Never fails. */
    rereadPage: (page: string) =>
      reading.run(() => readPages(latest.current.pages.length > 0 ? page : undefined)),
    changePage(page: string, change: (held: CopyPage) => CopyPage) {
      update({ pages: latest.current.pages.map((one) => (one.page === page ? change(one) : one)) })
    },
  }
}

function hasShownPages({ pages, page, search }: ListState) {
  return shownPages(pages, page, search !== undefined) !== undefined
}

function shownPages(pages: readonly CopyPage[], page: string, isSearching: boolean) {
  const shown = isSearching ? pages : pages.filter((one) => one.page === page)
  return shown.length > 0 ? shown : undefined
}

export function filterRows<Row>(
  rows: readonly Row[],
  search: string | undefined,
  nameOf: (row: Row) => string,
) {
  const text = toSearchText(search)
  return text ? rows.filter((row) => nameOf(row).toLowerCase().includes(text)) : rows
}
