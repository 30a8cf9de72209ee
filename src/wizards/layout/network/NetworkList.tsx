import { ConfigurationListItem } from '@/configuration/rows/ConfigurationListItem'
import { useSaveListItem } from '@/configuration/rows/useSaveListItem'
import { pause } from '@/lib/pause'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import { getListItemTestKey } from '@/unit/menus/listRules'
import type { WizardListPoll } from '../../lists/useWizardTable'
import { useWizardSignal } from '../../window/useWizardSignal'
import { useRefriglayout } from '../RefrigLayoutProvider'

interface NetworkListProps {
  lines: readonly ConfigurationItem[]
  menuId: string
  mutate: WizardListPoll['mutate']
}

/** A change may add or take away other lines, for which the unit needs a moment. */
const REREAD_AFTER_MS = 1000

/** A page is a handful of lines, which scroll together with the gateways below them. */
export function NetworkList({ lines, menuId, mutate }: NetworkListProps) {
  const { unit } = useRefriglayout()
  const getSignal = useWizardSignal()

  const save = useSaveListItem(
    async (_list, patch) => {
      if (getSignal().aborted) return undefined
      await mutate((list) => list && { ...list, lines: patch(list.lines) }, { revalidate: false })
      await pause(REREAD_AFTER_MS)
      return getSignal().aborted ? undefined : (await mutate())?.lines
    },
    { isAudited: false },
  )

  return lines.map((item, index) => (
    <ConfigurationListItem
      key={index}
      item={item}
      list={{ unit, menuId, items: lines }}
      htmlId={getListItemTestKey(item, index)}
      isEditable
      isAuthorized
      onSave={save}
    />
  ))
}
