import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { P } from '@/design/foundation/styling/primitives'
import { findNetworkPointRow, groupNetworkPointRows } from '@/unit/menus/networkPoints'
import {
  isNonIoNamePnum,
  type PointWrite,
  sendsHeldAddress,
  withAddressOf,
} from '@/unit/menus/pointChanges'
import { StatusMark } from '../rows/ListEditInputAddOn'
import { ControlLine } from '../rows/rowLayout'
import type { EditorProps } from '../rows/rowTypes'
import { NamedValueAddressForm, PointAddressForm } from './addressForms'
import { EditorDialog } from './EditorDialog'
import { RowButton } from './RowButton'
import { type DialogEditor, useDialogEditor } from './useDialogEditor'
import { useRereadRow } from './useRereadRow'

/** Edits the name, address and type of a point at once, and writes each row that has changed. */
export function ConfigurationAddressEditor(props: EditorProps) {
  const editor = useDialogEditor()
  return (
    <ControlLine>
      <RowButton
        id={props.htmlId}
        disabled={editor.status === 'writing'}
        keepsFocus
        onClick={editor.open}
      >
        {props.item.value}
      </RowButton>
      <StatusMark status={editor.status} />
      {editor.isOpen && <AddressDialog {...props} editor={editor} />}
    </ControlLine>
  )
}

function AddressDialog(props: EditorProps & { editor: DialogEditor }) {
  const { item, getList, onSave, onReset, editor } = props
  const { t } = useTranslation()
  // As they are now: what others change meanwhile must not count as this user's edit.
  const [groups] = useState(() => groupNetworkPointRows(getList().items))
  const [tried, setTried] = useState<PointWrite[]>([])
  const group = findNetworkPointRow(groups, item)
  const reread = useRereadRow(props)
  const frame = { editor, title: t('t163'), description: t('t864') }

  async function save(writes: PointWrite[]) {
    if (writes.length === 0) return editor.close()
    const isSaved = await editor.save(async () => {
      // Before the first of them is sent, since they belong together.
      const whole = await Promise.all(writes.map(completed))
      setTried([...tried, ...whole])
      const sent = whole.map(([row, change]) => onSave(row, change))
      // A second try must not begin while a write of the first is under way.
      await Promise.allSettled(sent)
      await Promise.all(sent)
    })
    if (isSaved) onReset()
  }

  const completed = (write: PointWrite) =>
    sendsHeldAddress(write) ? reread(write[0], (row) => withAddressOf(row, write)) : write

  if (!group?.addressLine) {
    return (
      <EditorDialog {...frame} isSaveDisabled onSubmit={editor.close}>
        <P textAlign="center">{t('t3402')}</P>
      </EditorDialog>
    )
  }
  const Form = isNonIoNamePnum(groups[0]?.pnum) ? NamedValueAddressForm : PointAddressForm
  return (
    <Form
      frame={frame}
      group={{ ...group, addressLine: group.addressLine }}
      unit={getList().unit}
      tried={tried}
      onSave={(writes) => void save(writes)}
    />
  )
}
