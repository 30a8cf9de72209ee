import { pause } from '@/lib/pause'
import { CopyWizardStep } from '../menus/enumerations'
import type { ConfigurationItem, ListOption } from '../menus/listItem'
import type { ListReply } from '../menus/lists'
import { ConfigurationMenuId } from '../menus/menuIds'
import { toWizardList } from '../menus/wizardList'
import { credentialsOf, type LoginUser } from '../session/user'
import { getUnitUrl } from '../site/unitUrls'
import { sendXmlCommand } from '../wire/command'
import { type TextRecord, toRecord } from '../wire/reply'
import { LONG_COMMAND_TIME_LIMIT_MS } from '../wire/timeLimit'
import { CLIENT_MARKS, pollMark, XmlAction } from '../wire/vocabulary'
import { isSessionLost } from '../wire/xmlError'
import { CHECK_PAUSE_MS, type CopyTable, readCopyPage } from './copyTable'
import { getSourceIndex } from './sourceIndex'

/** The first step as the unit last told it. */
export interface SourceController {
  items: readonly ConfigurationItem[]
  isRZ2: boolean
  /** The chosen controller, as the settings pages count; none without a choice. */
  selectedDeviceBpidx?: string
}

export interface SourceWatch {
  isHvac: boolean
  /** Whether the unit has suspended its polling, and so loads no controller. */
  isPollingSuspended: () => boolean
  /** Once this is false, nothing more is sent. */
  isWanted: () => boolean
  /** The unit is still loading this controller. */
  onBusy: (source: SourceController) => void
}

const NO_CHOICE_COUNT = '2'
/** With any other number of lines, the unit is still busy with the controller. */
const LOADED_COUNTS: readonly (string | undefined)[] = [NO_CHOICE_COUNT, '4', '5']

/**
 * Starts the unit's side of the wizard afresh. For a user who has come back from a later step it
 * gives nothing, unless the unit has forgotten the choice.
 */
export async function openSourceControllerList(
  table: CopyTable,
  watch: SourceWatch,
  isBackToSourceController: boolean,
): Promise<SourceController | undefined> {
  const [, { items, listcount }] = await Promise.all([
    isBackToSourceController || readCopyPage(table, CopyWizardStep.INTRODUCTION),
    readCopyPage(table, CopyWizardStep.SOURCE_CONTROLLER),
  ])
  if (listcount !== NO_CHOICE_COUNT) {
    // What an earlier run left behind may have been read before the introduction cleared it.
    return isBackToSourceController ? undefined : refreshSourceControllerList(false, table, watch)
  }
  if (!watch.isWanted()) return undefined
  const url = getUnitUrl(table.loginUrl, table.unit)
  const online = await mergeOnlineSourceControllers(url, table.user, items, watch.isHvac)
  return { items: online, isRZ2: false }
}

/** Reads until the unit has loaded the chosen controller. Gives nothing once it is not wanted. */
export async function refreshSourceControllerList(
  fileLoadMode: boolean,
  table: CopyTable,
  watch: SourceWatch,
): Promise<SourceController | undefined> {
  const url = getUnitUrl(table.loginUrl, table.unit)
  while (watch.isWanted()) {
    const page = await readCopyPage(table, CopyWizardStep.SOURCE_CONTROLLER)
    if (!watch.isWanted()) break
    const items = await mergeOnlineSourceControllers(url, table.user, page.items, watch.isHvac)
    if (!watch.isWanted()) break
    const isSuspended = await readPollingConfigSuspended(url, table.user, true)

    const selectedDeviceBpidx = getSourceIndex(table.tableAddress, page.items, items)
    const source = { items, isRZ2: page.isRZ2, selectedDeviceBpidx }
    const skipsWait = fileLoadMode ? page.isRZ2 : isSuspended || watch.isPollingSuspended()
    if (skipsWait || items.length === 0 || LOADED_COUNTS.includes(page.listcount)) return source
    watch.onBusy(source)
    await pause(CHECK_PAUSE_MS)
  }
  return undefined
}

/** The items with only the online controllers of the wizard's kind to choose from. */
export async function mergeOnlineSourceControllers(
  url: string,
  user: LoginUser | null,
  items: readonly ConfigurationItem[],
  isHvac: boolean,
): Promise<ConfigurationItem[]> {
  const action = isHvac ? XmlAction.READ_HVAC_SCAN : XmlAction.READ_REFRIG_SCAN
  const reply = await sendXmlCommand({
    url,
    attributes: { ...credentialsOf(user), ...CLIENT_MARKS, action },
    cfg: { timeLimitMs: LONG_COMMAND_TIME_LIMIT_MS },
  })
  const { devices } = toRecord<{ devices?: { d?: TextRecord[] } }>(reply, { devices: { d: [{}] } })
  const online = new Set(devices?.d?.filter(({ onln }) => onln === '1').map(({ bpidx }) => bpidx))

  const found = new Map<string, ListOption>()
  return items.map((item) => {
    const { listdata = [] } = item
    for (const option of listdata) {
      const { datavalue = '0' } = option
      const isNew = datavalue !== '0' && !found.has(datavalue)
      if (isNew && online.has(datavalue)) found.set(datavalue, option)
    }
    const [noChoice] = listdata
    if (!noChoice) return item
    return { ...item, listdata: found.size > 0 ? [noChoice, ...found.values()] : [] }
  })
}

/** Whether the polling of the network is suspended for 45 minutes. Unknown counts as no. */
export async function readPollingConfigSuspended(
  url: string,
  user: LoginUser | null,
  skipSessionUpdate: boolean,
) {
  try {
    const reply = await sendXmlCommand<ListReply>({
      url,
      attributes: {
        ...credentialsOf(user),
        tableaddress: ConfigurationMenuId.NETWORK_NODES,
        index: '0',
        ...CLIENT_MARKS,
        action: XmlAction.READ_LIST,
        ...pollMark(skipSessionUpdate),
      },
    })
    const line = toWizardList(reply).lines.find(
      ({ token, width }) => token?.split('|')[1] === '{Polling_Config}' && width?.includes('|'),
    )
    return line?.width?.split('|')[1] === '{Suspended_45min}'
  } catch (error) {
    if (isSessionLost(error)) throw error
    return false
  }
}
