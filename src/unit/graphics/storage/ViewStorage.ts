import { inTurn } from '@/lib/inTurn'
import { nextTask } from '@/lib/pause'
import { saveFile } from '@/lib/saveFile'
import { collectTreeNodes } from '@/lib/trees'
import { createUuid } from '@/lib/uuid'
import { bindToLogin } from '../../wire/loginNumber'
import { isSessionLost, isXmlError } from '../../wire/xmlError'
import { MAX_CLOUD_VIEWS } from '../constants'
import { View, type ViewRecord } from '../model/View'
import { type FetchResult, type StorageConnector, type StorageResult, toFailure } from './connector'
import type { ViewConvertor } from './convertors'
import { isIntactZip } from './isIntactZip'

/** The tree of a site's views. Its operations change only the memory; `update` writes all of it. */
export class ViewStorage {
  static readonly sortIndexSeparator = '-'

  views: View[] = []
  /** Hears that the unit no longer knows the session, whichever screen's call has met that. */
  onSessionLost?: () => void

  readonly #connector: StorageConnector<unknown>
  readonly #convertor: ViewConvertor<unknown>
  readonly #isSameLogin = bindToLogin()
  /** Set while the storage is empty only on the word of a refusal, which may have been a passing one. */
  #confirmMissing?: () => Promise<void>
  /** As last read or written. */
  #file?: Uint8Array
  /** What the last write was to store, if that failed. It may be there all the same, or half of it. */
  #failedFile?: Uint8Array

  private constructor(connector: StorageConnector<unknown>, convertor: ViewConvertor<unknown>) {
    this.#connector = connector
    this.#convertor = convertor
  }

  static async initStorage<Payload>(
    connector: StorageConnector<Payload>,
    convertor: ViewConvertor<Payload>,
  ) {
    const storage = new ViewStorage(connector, convertor)
    await storage.connect()
    return storage
  }

  /** The parent's index, empty at the top level, and the position below it. */
  static splitViewSortIndex(sortIndex: string): [parentIndex: string, position: number] {
    const cut = sortIndex.lastIndexOf(ViewStorage.sortIndexSeparator)
    return [sortIndex.slice(0, Math.max(cut, 0)), Number(sortIndex.slice(cut + 1))]
  }

  static applySortIndexOnView(view: View, position: number, parentIndex = '') {
    view.sortIndex = `${parentIndex && parentIndex + ViewStorage.sortIndexSeparator}${position}`
    for (const [subPosition, subView] of view.subViews.entries()) {
      ViewStorage.applySortIndexOnView(subView, subPosition, view.sortIndex)
    }
  }

  /** Replaces the views by the stored ones. When it fails, they stay as they were. */
  async connect(): Promise<void> {
    await this.#read(true)
  }

  /** Takes over what others have stored since the last read or write, as new views. */
  renew(): Promise<void> {
    return this.#read(false)
  }

  /** Takes back what was changed and not written. */
  revert(): Promise<void> {
    return this.#open(this.#file)
  }

  /** Writes the views as they are when its turn comes. Never fails: the result tells. */
  update(): Promise<StorageResult> {
    return this.#inTurn(async () => {
      await this.#confirmMissing?.()
      this.#confirmMissing = undefined
      const zip = await this.#convertor.toZip(this.views)
      const answer = await this.#connector.put(await this.#convertor.convert(zip))
      const result = (await this.#isStored(zip, answer)) ? SUCCESS : answer
      this.#failedFile = result.succeeded ? undefined : zip
      if (result.succeeded) this.#file = zip
      return result
    })
  }

  remove(): Promise<StorageResult> {
    return this.#inTurn(() => this.#connector.delete())
  }

  getViews() {
    return this.views
  }

  getViewById(id: string): View | null {
    return withSubViews(this.views).find((view) => view.id === id) ?? null
  }

  getViewBySortIndex(sortIndex: string): View | null {
    if (!sortIndex) return null
    return this.getRelatedSubViews(sortIndex)[ViewStorage.splitViewSortIndex(sortIndex)[1]] ?? null
  }

  /** The list that holds the view with this index. */
  getRelatedSubViews(sortIndex: string): View[] {
    const [parentIndex] = ViewStorage.splitViewSortIndex(sortIndex)
    return parentIndex ? (this.getViewBySortIndex(parentIndex)?.subViews ?? []) : this.views
  }

  applySortIndices() {
    for (const [position, view] of this.views.entries()) {
      ViewStorage.applySortIndexOnView(view, position)
    }
  }

  addView(name: string, parentIndex = '', xml = ''): View {
    const list = parentIndex ? this.getViewBySortIndex(parentIndex)?.subViews : this.views
    if (!list) throw new Error(`No view has the index ${parentIndex}`)
    return this.#append(new View(name).importView({ xml }), list)
  }

  /** Adds an exported view at the top level. Its ids stay, but for those that are taken. */
  importView(record: ViewRecord): View {
    const imported = new View('').importView(record)
    renewRepeatedIds([...this.views, imported])
    return this.#append(imported, this.views)
  }

  /** Without the sub-views. */
  duplicateView(id: string): View | undefined {
    const place = this.#locate(id)
    if (!place) return undefined
    const { name, xml, rules } = place.view
    const copy = new View(`Copy of ${name}`).importView({ xml })
    for (const rule of rules.getRules()) copy.rules.addRule(rule.name).import(rule.getData())
    return this.#append(copy, place.list)
  }

  renameView(id: string, name: string): View | undefined {
    const view = this.getViewById(id)
    return view ? Object.assign(view, { name, updatedAt: Date.now() }) : undefined
  }

  removeView(id: string): View[] {
    const place = this.#locate(id)
    place?.list.splice(place.position, 1)
    this.applySortIndices()
    return this.views
  }

  /** The view takes the position that the target has now. */
  move(id: string, targetId: string) {
    return this.#relocate(id, targetId, (view, { list, position }) => {
      list.splice(position, 0, view)
    })
  }

  /** The view becomes the target's last sub-view. */
  nest(id: string, targetId: string) {
    return this.#relocate(id, targetId, (view, { view: target }) => {
      target.subViews = [...target.subViews, view]
    })
  }

  async exportView(convertor: ViewConvertor<unknown> | null | undefined, id: string) {
    const view = this.getViewById(id)
    if (view) await this.#export(convertor, [view], view.name)
  }

  async exportAllViews(convertor?: ViewConvertor<unknown> | null) {
    if (this.views.length > 0) await this.#export(convertor, this.views, 'scada-views')
  }

  async #export(convertor: ViewConvertor<unknown> | null | undefined, views: View[], name: string) {
    const zip = await (convertor ?? this.#convertor).toZip(views)
    saveFile(new Blob([zip], { type: 'application/zip' }), `${name}.zip`)
  }

  async #read(isOpening: boolean) {
    const { error } = await this.#inTurn(async () => {
      if (isOpening) await this.#connector.connect()
      const file = await this.#fetch(isOpening ? undefined : RENEWAL_PATIENCE_MS)
      const isRemnant = !isOpening && (await this.#isRemnant(file))
      // Where a file is known, a refusal that may mean "missing" is a failed read.
      const isDoubtful = !file.succeeded && file.confirmMissing && this.#file && !isRemnant
      if (!file.succeeded && (!file.isMissing || isDoubtful)) return file

      const zip = file.succeeded ? file.blobBody : undefined
      if (isOpening || !(isRemnant || isSameFile(zip, this.#file))) {
        await this.#open(zip)
        this.#failedFile = undefined
      }
      this.#confirmMissing = file.succeeded ? undefined : file.confirmMissing
      return { succeeded: true }
    })
    if (error) throw error
  }

  /**
   * A file that somebody stores in the middle of the read comes in pieces of the old and the new one.
   * One that comes twice alike is no such mixture, whatever its checksums say.
   */
  async #fetch(answerLimitMs?: number): Promise<FetchResult> {
    let former = this.#file
    for (let count = 1; count <= MOST_READS; count++) {
      const file = await this.#connector.fetch(answerLimitMs)
      if (file.succeeded) {
        const { blobBody } = file
        if ((former && isSameFile(blobBody, former)) || (await isIntactZip(blobBody))) return file
        former = blobBody
      } else if (!file.isOvertaken) {
        // Where a file was read just now, a refusal does not mean "missing".
        return count > 1 ? toFailure(file.error) : file
      }
    }
    return toFailure(new Error('t5299'))
  }

  /**
   * Only the file tells what a refusal means: a browser whose connection closes sends a piece again, and
   * after the last one the unit knows no such upload any more.
   */
  async #isStored(zip: Uint8Array, { error }: StorageResult) {
    if (!isXmlError(error) || isSessionLost(error)) return false
    const file = await this.#connector.fetch(RENEWAL_PATIENCE_MS)
    return file.succeeded && isSameFile(file.blobBody, zip)
  }

  /** Whether this is the work of our own failed write, which the next one takes back. */
  async #isRemnant(file: FetchResult) {
    if (!this.#failedFile) return false
    if (!file.succeeded) return Boolean(file.isMissing)
    if (isSameFile(file.blobBody, this.#failedFile)) return true
    return this.#parse(file.blobBody).then(
      () => false,
      () => true,
    )
  }

  async #open(zip: Uint8Array | undefined) {
    this.views = zip ? await this.#parse(zip) : []
    this.#file = zip
    this.applySortIndices()
  }

  async #parse(zip: Uint8Array): Promise<View[]> {
    try {
      const views: View[] = []
      for (const record of await this.#convertor.parse(zip)) {
        views.push(new View('').importView(record))
        await nextTask()
      }
      renewRepeatedIds(views)
      return views
    } catch (cause) {
      throw new Error('t5012', { cause })
    }
  }

  #append(view: View, list: View[]) {
    if (list === this.views && list.length >= MAX_CLOUD_VIEWS) throw new Error('t3828')
    list.push(view)
    this.applySortIndices()
    return view
  }

  /** By the tree itself, since a caller may have left an index stale. */
  #locate(id: string): Place | undefined {
    const view = this.getViewById(id)
    if (!view) return undefined
    const parent = withSubViews(this.views).find(({ subViews }) => subViews.includes(view))
    const list = parent?.subViews ?? this.views
    return { view, list, position: list.indexOf(view) }
  }

  #relocate(id: string, targetId: string, insert: (view: View, target: Place) => void) {
    const [source, target] = [this.#locate(id), this.#locate(targetId)]
    // Put into itself, a branch would leave the tree.
    if (!source || !target || withSubViews([source.view]).includes(target.view)) return this
    source.list.splice(source.position, 1)
    insert(source.view, target)
    this.applySortIndices()
    return this
  }

  /** One transfer at a time, or an older state could be the last to land. */
  #inTurn(transfer: () => Promise<StorageResult>): Promise<StorageResult> {
    // Not the storage's own turn: a change holds that while it waits for its write.
    return inTurn(this.#connector, async () => {
      // The connector still holds the credentials of the login that opened it.
      if (!this.#isSameLogin()) return toFailure(new Error('The login has ended'))
      const result = await transfer().catch(toFailure)
      if (isSessionLost(result.error)) this.onSessionLost?.()
      return result
    })
  }
}

const SUCCESS = { succeeded: true } as const
const MOST_READS = 3
const NO_FILE = new Uint8Array()
/** Until the answer begins. A user waits for the change, and a hung unit would keep him for minutes. */
const RENEWAL_PATIENCE_MS = 60_000

interface Place {
  view: View
  list: View[]
  position: number
}

function isSameFile(a: Uint8Array = NO_FILE, b: Uint8Array = NO_FILE) {
  if (a.length !== b.length) return false
  // Megabytes: `every` would take ten times as long.
  for (let index = 0; index < a.length; index++) if (a[index] !== b[index]) return false
  return true
}

/** Of two views with one id, the zip would keep only one. */
function renewRepeatedIds(views: readonly View[]) {
  const takenIds = new Set<string>()
  for (const view of withSubViews(views)) {
    if (takenIds.has(view.id)) view.id = createUuid()
    takenIds.add(view.id)
  }
}

/** Each view before its sub-views. */
function withSubViews(views: readonly View[]): View[] {
  const all: View[] = []
  collectTreeNodes(views, 'subViews', all)
  return all
}
