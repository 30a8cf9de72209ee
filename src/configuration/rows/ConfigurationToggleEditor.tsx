import { useState } from 'react'
import { Toggle } from '@/design/components/fields/Toggle'
import { ConfigurationMenuId } from '@/unit/menus/menuIds'
import { StatusMark } from './ListEditInputAddOn'
import { ControlLine } from './rowLayout'
import type { EditorProps } from './rowTypes'
import { useWriteStatus } from './useWriteStatus'
import { ValueText } from './ValueBox'

export function ConfigurationToggleEditor(props: EditorProps) {
  const { item, htmlId, isAuthorized, getList, onSave } = props
  const [isWantedOn, setWantedOn] = useState(false)
  const { status, run } = useWriteStatus()
  // A write flips the switch, whatever it holds: without its state nobody knows what that does.
  if (!item.toggleVal) return <ValueText value={item.value} />

  const isPending = status === 'writing' || status === 'succeeded'
  const isArchive = getList().menuId.startsWith(ConfigurationMenuId.HISTORY_ARCHIVE)

  function flip(isOn: boolean) {
    setWantedOn(isOn)
    const stored = { value: '', ival: item.iVal, fval: item.fVal }
    void run(() =>
      onSave(item, { ...stored, valueProperty: 'toggleVal', tmpValue: isOn ? '1' : '0' }),
    )
  }

  return (
    // The second half of a double click on a menu or a dialog that lay over the switch.
    <ControlLine onClickCapture={(event) => event.detail > 1 && event.preventDefault()}>
      <Toggle
        id={htmlId}
        isChecked={isPending ? isWantedOn : item.toggleVal !== '0'}
        isDisabled={!isAuthorized || status !== 'idle'}
        renderLabels={() => item.value}
        labelPlacement={isArchive ? 'left' : 'right'}
        // The label would otherwise make the whole line flip the switch.
        styles={{ root: { width: 'fit-content' } }}
        onChange={(_, isOn) => flip(isOn)}
      />
      <StatusMark status={status} />
    </ControlLine>
  )
}
