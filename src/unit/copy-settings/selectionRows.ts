import { CopyWizardStep } from '../menus/enumerations'
import type { ConfigurationItem } from '../menus/listItem'
import type { CopyPage } from './copyTable'

/** A parameter, alarm or logged point that can be ticked for the copy. */
export interface SelectionRow {
  key: string
  page: string
  /** The unit's line. */
  li: ConfigurationItem
  name: string
  settings?: string
  actionValue?: string
  interval?: string
}

export type SelectionStep = CopyWizardStep.PARAMETERS | CopyWizardStep.ALARMS | CopyWizardStep.GRAPH

type Page = Pick<CopyPage, 'page' | 'items'>

export function buildParameterSelectionRows(pages: readonly Page[]): SelectionRow[] {
  return buildRows(pages, (name) => ({ name }))
}

/** A line reads "name level action". `levelWords` are the levels that the source's alarms offer. */
export function buildAlarmSelectionRows(
  pages: readonly Page[],
  levelWords: readonly string[],
): SelectionRow[] {
  const words = levelWords.filter(Boolean)
  const anyWord = words.map((word) => word.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')).join('|')
  const wholeWord = new RegExp(`(?<![\\p{L}\\p{N}_])(?:${anyWord})(?![\\p{L}\\p{N}_])`, 'giu')

  return buildRows(pages, (text) => {
    if (!words.some((word) => text.includes(word))) return splitAtLastWords(text)
    const level = [...text.matchAll(wholeWord)].at(-1)
    if (!level) return { name: '', settings: '', actionValue: text.trim() }
    return {
      name: text.slice(0, level.index).trim(),
      settings: level[0],
      actionValue: text.slice(level.index + level[0].length).trim(),
    }
  })
}

/** Blanks stand between a point and its interval. */
export function buildGraphSelectionRows(pages: readonly Page[]): SelectionRow[] {
  return buildRows(pages, (text) => {
    const parts = text.split(/\s{4,8}/)
    return { name: parts[0] ?? '', interval: parts.at(-1) }
  })
}

/** The number of lines at the top of a page that are buttons or blank. */
export function countHeadLines(step: SelectionStep, page: string): number {
  if (step !== CopyWizardStep.PARAMETERS) return 5
  return page === '0' ? 4 : 0
}

/** The lines that choose all and none, which stand among the first `count`. */
export function findChooseAllItems(items: readonly ConfigurationItem[], count: number) {
  const [selectAll, clearAll] = items.slice(0, count).filter(({ name = '' }) => name.length > 1)
  return { selectAll, clearAll }
}

function buildRows(
  pages: readonly Page[],
  split: (text: string) => Omit<SelectionRow, 'key' | 'page' | 'li'>,
): SelectionRow[] {
  return pages.flatMap(({ page, items }) =>
    items.map((li, at) => ({ key: `${page}/${at}`, page, li, ...split(li.name ?? '') })),
  )
}

/** For a level that is none of the known words. An action is a single character. */
function splitAtLastWords(text: string) {
  const [rest, last] = splitLastWord(text)
  if (last.length !== 1) return { name: rest, settings: last, actionValue: '' }
  const [name, settings] = splitLastWord(rest)
  return { name, settings, actionValue: last }
}

export function splitLastWord(text: string): [rest: string, word: string] {
  const trimmed = text.trim()
  const start = trimmed.lastIndexOf(' ') + 1
  return [trimmed.slice(0, start).trim(), trimmed.slice(start)]
}
