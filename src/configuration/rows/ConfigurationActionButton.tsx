/*
 * Draws a button that writes its item through `onSave`, asking first where the action calls for
 * it. A click leads to `perform` directly or by way of the dialog. `perform` hands the write to
 * `run`, whose status disables the button while writing and feeds the mark beside it. If the
 * pending changes end the session, a successful write also ends the login.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { Button } from '@/design/foundation/buttons/Button'
import { useEndLogin } from '@/runtime/session/useEndLogin'
import { asksForConfirmation } from '@/unit/menus/itemAccess'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import { isEquipmentPath } from '@/unit/menus/listRules'
import { ConfigurationMenuId } from '@/unit/menus/menuIds'
import { useConfiguration } from '../state/ConfigurationProvider'
import { ConfirmDialog } from './ConfirmDialog'
import { StatusMark } from './ListEditInputAddOn'
import { CONTROL_HEIGHT, ControlLine } from './rowLayout'
import type { EditorProps } from './rowTypes'
import { useWriteStatus } from './useWriteStatus'

/** Values of `ef` for what only a device that is online can do. */
const DEVICE_FUNCTIONS = ['100165', '100200', '100166']

/** The button of an action row, or the one that removes a file. */
export function ConfigurationActionButton(props: EditorProps & { isRemoveButton?: boolean }) {
  const { item, htmlId, isAuthorized, isRemoveButton, getList, onSave } = props
  const { t } = useTranslation()
  const { pathname } = useLocation()
  // Worked out on each render, so `perform` uses the answer from before its write, even if saving
  // changes the list.
  const endsSession = useConfiguration().isSecurityEnforcementChanged(getList())
  const endLogin = useEndLogin()
  const [isAsking, setAsking] = useState(false)
  const { status, run } = useWriteStatus()

  const obstacle = findObstacle(item, pathname, isRemoveButton)
  // On the home screen an item without `li` asks as well, since undefined differs from '0'.
  const needsConfirmation =
    isRemoveButton ||
    endsSession ||
    asksForConfirmation(item) ||
    (pathname.includes(ConfigurationMenuId.HOME_SCREEN) && item.li !== '0')

  // The dialog closes before the write starts, so it cannot be confirmed twice and the status
  // shows on the row.
  async function perform() {
    setAsking(false)
    // A removal has to name the file by its value; a plain action sends three empty strings.
    const change = isRemoveButton
      ? { value: item.value, ival: '1', fval: '' }
      : { value: '', ival: '', fval: '' }
    const hasSucceeded = await run(() => onSave(item, change))
    // After a failed write the user stays logged in and can try again.
    if (hasSucceeded && endsSession) endLogin()
  }

  return (
    <ControlLine maxWidth={isRemoveButton ? 140 : undefined}>
      <Button
        id={htmlId}
        variant="secondary"
        small
        block
        keepsFocus={status === 'writing'}
        minHeight={CONTROL_HEIGHT}
        whiteSpace="normal"
        disabled={!isAuthorized || Boolean(obstacle) || status === 'writing'}
        toolTip={obstacle && { message: t(obstacle.text), placement: obstacle.placement }}
        onClick={({ detail: clicks }) => {
          // A quick unit has answered before the second click of a double click.
          if (clicks > 1) return
          // A key press reports 0 clicks, so it passes the check above.
          if (needsConfirmation) setAsking(true)
          else void perform()
        }}
      >
        {isRemoveButton ? t('t487') : item.name}
      </Button>
      <StatusMark status={status} />
      {isAsking && (
        <ConfirmDialog
          isOpen
          testId="configuration-action-confirm"
          onConfirm={() => void perform()}
          onClose={() => setAsking(false)}
        >
          {t(endsSession ? 't3776' : 't186')}
        </ConfirmDialog>
      )}
    </ControlLine>
  )
}

/** Why the button cannot be pressed, if something other than the user's rights prevents it. */
function findObstacle(item: ConfigurationItem, pathname: string, isRemoveButton?: boolean) {
  // Returning nothing leaves the button to the user's rights and the write status.
  const { name = '', ef = '', online } = item
  // Only the first word counts, and case matters: "a.json 12 KB" is held back, "a.json.zip" is
  // not. Without the trim, a leading space would make that word empty.
  if (isRemoveButton && name.trim().split(' ')[0]?.endsWith('.json')) {
    return { text: 't3326', placement: 'left' } as const
  }
  // Strictly 0, so an item that carries no online state stays usable.
  if (online === 0 && DEVICE_FUNCTIONS.includes(ef) && isEquipmentPath(pathname)) {
    return { text: 't3775', placement: 'bottom' } as const
  }
}
