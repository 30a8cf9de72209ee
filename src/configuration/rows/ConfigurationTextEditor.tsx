/*
 * Holds two inline editors, one for texts and passwords and one for an address that consists of a
 * node number only. Both give `InlineEditor` a `judge` that refuses the typed text or returns the
 * write, and both stay open after a failed write so that the text is not lost. They read the list
 * through `getList` when they need it, so a poll that arrives during an edit is taken into
 * account. The text editor writes to its own item, while the address editor writes to the record
 * of the point that the item belongs to.
 */
import type { SyntheticEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { parseWholeNumber } from '@/design/foundation/inputs/numberRules'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import {
  isCurrentUserPasswordItem,
  isPasswordItem,
  isUserLoginItem,
  maskPassword,
} from '@/unit/menus/itemAccess'
import { getMaxLength } from '@/unit/menus/itemValues'
import {
  findNetworkPointRow,
  groupNetworkPointRows,
  NetworkNodeType,
} from '@/unit/menus/networkPoints'
import { isLoginUnit } from '@/unit/site/storedUnits'
import { getUnitLabelText } from '@/unit/site/unitRecord'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { canLogInWith } from '@/unit/wire/credentials'
import { InlineEditor, type Verdict } from './InlineEditor'
import { RowInput } from './RowInput'
import type { EditorProps } from './rowTypes'

export function ConfigurationTextEditor({ item, htmlId, getList, onSave }: EditorProps) {
  const { t } = useTranslation()
  const { user } = useAuth()
  const { url: loginUrl } = useXmlUrl()
  const isPassword = isPasswordItem(item)
  // The mask serves both as the display and as the text that editing starts from, so the input
  // never starts with the value itself.
  const shown = isPassword ? maskPassword(item.value) : (item.value ?? '')

  function judge(text: string): Verdict {
    const { items, unit } = getList()
    // A login name is checked against the address of the unit that it would be used on, before
    // anything is sent.
    if (isUserLoginItem(item, items) && !canLogInWith(getUnitUrl(loginUrl, unit), text)) {
      return { refusal: t('t5345'), seconds: 10 }
    }
    return {
      write: () =>
        onSave(item, { value: item.value, ival: text, valueProperty: 'value', tmpValue: text }),
    }
  }

  return (
    <InlineEditor
      htmlId={htmlId}
      display={shown}
      stored={shown}
      staysOpenAfterFailure
      getWarning={() => {
        const { items, unit } = getList()
        // Only the password of the user who is signed in calls for a warning; other passwords are
        // changed without one.
        if (!isCurrentUserPasswordItem(item, items, undefined, user)) return undefined
        // On a unit other than the one logged in to, the message names the unit.
        return isLoginUnit(unit) ? t('t3316') : t('t4691', { unit: getUnitLabelText(unit) })
      }}
      judge={judge}
      renderInput={(input, setText, isTouched) => (
        <RowInput
          {...input}
          maxLength={getMaxLength(item)}
          onChange={(event) => setText(event.target.value)}
          {...(isPassword && { type: 'password', autoComplete: 'new-password' })}
          {...(isPassword && !isTouched && ALWAYS_SELECTED)}
        />
      )}
    />
  )
}

function selectAll({ currentTarget }: SyntheticEvent<HTMLInputElement>) {
  const { selectionStart, selectionEnd, value } = currentTarget
  // `select()` can raise a select event, which is handled here as well, so without this check the
  // handler would keep calling itself. With a mask of six characters and the caret at its end, the
  // start is 6 and not 0, so the whole mask is selected again.
  if (selectionStart !== 0 || selectionEnd !== value.length) currentTarget.select()
}

/** Wherever the user clicks, the first keystroke replaces the whole mask and never adds to it. */
const ALWAYS_SELECTED = {
  onFocus: selectAll,
  onSelect: selectAll,
  onKeyDown: selectAll,
  onPaste: selectAll,
}

/** An address that is just the number of a node. */
export function PlainAddressEditor({ item, htmlId, getList, onSave }: EditorProps) {
  const { t } = useTranslation()
  const maxLength = getMaxLength(item)

  function judge(text: string): Verdict {
    // Clearing the field is no address and no error; nothing is written.
    if (!text.trim()) return undefined
    const node = parseWholeNumber(text)
    // Above 2^53 - 1 neighbouring numbers become one: 9007199254740993 would turn into
    // 9007199254740992, another node than the one typed.
    if (node === undefined || node < 0 || !Number.isSafeInteger(node)) {
      return { refusal: t('t3786') }
    }
    // Writes the number that was understood, not the text as typed.
    return { write: () => write(String(node)) }
  }

  async function write(node: string) {
    // Looked up when writing, so the point's record is the latest one and not that of the time
    // when the editor was opened.
    const line = findNetworkPointRow(groupNetworkPointRows(getList().items), item)?.addressLine
    // The throw makes the write fail, so the row shows the mark of a failure and nothing is sent.
    if (!line) throw new Error('The address belongs to no point of the list')
    const address = { iotype: NetworkNodeType.NODE_TYPE_NA, node, mod: '0', point: '0' }
    // The new address travels in the record and not in the change: typing 12 sends the point's
    // line with node '12' and with '0' for `mod` and `point`, whatever they were before.
    await onSave({ ...line, ...address }, { ival: '0' })
  }

  return (
    <InlineEditor
      {...{ htmlId, judge }}
      display={item.value}
      stored={item.value ?? ''}
      staysOpenAfterFailure
      hint={
        Boolean(maxLength) && (
          <>
            {t('t3043')}
            <b>{maxLength}</b>
          </>
        )
      }
      renderInput={(input, setText) => (
        <RowInput
          {...input}
          inputMode="numeric"
          maxLength={maxLength}
          onChange={(event) => setText(event.target.value)}
        />
      )}
    />
  )
}
