import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { Accordion } from '@/design/components/accordion/Accordion'
import { useIsSmallScreen } from '@/design/foundation/layout/useScreenSize'
import { toMenuPath } from '@/unit/menus/menuPath'
import { getMenuItems, getRootEntryId, toRootEntryPath } from '@/unit/menus/menuTree'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { useConfiguration } from '../state/ConfigurationProvider'
import { useMenuTree } from '../state/MenuTreeProvider'
import { ConfigurationMenuGroup } from './ConfigurationMenuGroup'

interface ConfigurationMenuProps {
  unit: UnitRecord
  /** The root entry that was shown last. It is the open one, until the user opens another. */
  lastEntryId: string | undefined
}

/** The entries of the root menu, each with the links to its own entries. */
export function ConfigurationMenu({ unit, lastEntryId }: ConfigurationMenuProps) {
  const { t } = useTranslation()
  const { route, rootMenuId } = useConfiguration()
  const { tree, path } = useMenuTree()
  const navigate = useNavigate()
  const isSmallScreen = useIsSmallScreen()
  const [open, setOpen] = useState({ lastEntryId, id: lastEntryId })
  if (open.lastEntryId !== lastEntryId) setOpen({ lastEntryId, id: lastEntryId })

  function toggle(id: string, isOpen: boolean) {
    setOpen({ lastEntryId, id: isOpen ? id : undefined })
    // On a phone the choice takes the menu away, and with it the links that have just come out.
    const isChoice =
      getMenuItems(tree, id).length > 0
        ? isOpen && !isSmallScreen
        : id !== getRootEntryId(tree, path)
    if (isChoice) void navigate(toMenuPath(route, toRootEntryPath(tree, id)), { replace: true })
  }

  return (
    <nav aria-label={t('t4200')}>
      <Accordion openNames={open.id ? [open.id] : []} onSectionToggle={toggle}>
        {getMenuItems(tree, rootMenuId).map((item) => (
          <ConfigurationMenuGroup key={item.id} name={item.id} item={item} unit={unit} />
        ))}
      </Accordion>
    </nav>
  )
}
