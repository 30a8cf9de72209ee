/*
 * Draws the editor for a row that holds a time. The item's value is parsed first, as a duration or
 * as a time of day, and if that yields nothing it stands as plain text. A time of day is typed
 * into an InlineEditor, which decides when to save; a duration is picked in a dropdown panel and
 * saved as soon as it is applied. Either way the new value passes through toTimeChange to onSave.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Dropdown } from '@/design/components/dropdown/Dropdown'
import { TimePickerPanel } from '@/design/components/time-picker/TimePickerPanel'
import {
  DEFAULT_TIME_PICKER_LABELS,
  RelativeFieldPosition,
} from '@/design/components/time-picker/timeValues'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { formatSignedDuration, getHourFormat, parseTimeOfDay } from '@/unit/menus/itemTimes'
import { isDurationItem, parseDuration, toTimeChange } from '@/unit/menus/itemValues'
import { toInteger } from '@/unit/menus/listItem'
import { ConfigurationTimeInput } from './ConfigurationTimeInput'
import { InlineEditor } from './InlineEditor'
import { StatusMark } from './ListEditInputAddOn'
import { ControlLine, markColor } from './rowLayout'
import type { EditorProps } from './rowTypes'
import { useKeepRow } from './useKeepRow'
import { FIELD_MARK_MS, useWriteStatus } from './useWriteStatus'
import { ConfigurationValueBox, ValueText } from './ValueBox'

export function ConfigurationTimeEditor(props: EditorProps) {
  const { item, htmlId, onSave } = props
  const isDuration = isDurationItem(item)
  const stored = isDuration ? parseDuration(item.value) : parseTimeOfDay(item.value)
  if (!stored) return <ValueText value={item.value} />
  if (isDuration) return <DurationEditor {...props} stored={stored} />

  return (
    <InlineEditor
      {...{ htmlId, stored }}
      display={item.value}
      judge={(time) => ({ write: () => onSave(item, toTimeChange(item, time)) })}
      renderInput={(input, setText) => (
        <ConfigurationTimeInput {...input} format={getHourFormat(item)} onChange={setText} />
      )}
    />
  )
}

/** Chosen in a panel, and written as soon as it is applied there. */
function DurationEditor({ item, htmlId, onSave, stored }: EditorProps & { stored: string }) {
  const { t } = useTranslation()
  const theme = useTheme()
  const [isOpen, setOpen] = useState(false)
  // The box shows this while the write runs and its mark is up, since item.value may still be the
  // old one. Once the status is idle again, item.value is shown.
  const [chosen, setChosen] = useState(stored)
  const { status, run } = useWriteStatus(FIELD_MARK_MS)
  useKeepRow(isOpen)
  // One limit below zero is enough: min "-60" with max "60" gives the panel its sign field on the
  // left, min "0" with max "60" leaves it out.
  const isSigned = toInteger(item.min) < 0 || toInteger(item.max) < 0
  const labels = {
    before: '-',
    after: '+',
    hours: t('t4281'),
    minutes: t('t4282'),
    cancel: t('t45'),
    apply: t('t3278'),
  }

  // As it was when the panel opened: an untouched panel must not undo what a poll has brought.
  const [initial, setInitial] = useState(stored)
  // Set while rendering, so React renders again before anything is drawn with the old value. The
  // comparison ends the loop.
  if (!isOpen && initial !== stored) setInitial(stored)

  function apply(time: string) {
    const duration = parseDuration(time)
    // Compared with the opening value, not with the stored one: if the panel opened at 01:30 and a
    // poll has since brought 02:00, applying 01:30 untouched writes nothing. A time that cannot be
    // parsed is dropped as well.
    if (!duration || duration === initial) return
    setChosen(duration)
    void run(() => onSave(item, toTimeChange(item, duration)))
  }

  return (
    <ControlLine>
      <Div minWidth={0}>
        <Dropdown
          onIsOpenChange={setOpen}
          styles={{ menu: { width: 'max-content' } }}
          renderButton={(trigger) => (
            <ConfigurationValueBox
              id={htmlId}
              elRef={trigger.ref}
              aria-expanded={isOpen}
              value={status === 'idle' ? item.value : formatSignedDuration(chosen)}
              borderColor={markColor(status, theme)}
              onClick={() => status === 'idle' && trigger.toggleDropdown()}
            />
          )}
          renderList={({ closeDropdown }) => (
            <TimePickerPanel
              testId="duration"
              value={`${initial}:00`}
              relativeFieldPosition={isSigned ? RelativeFieldPosition.LEFT : undefined}
              labels={{ ...DEFAULT_TIME_PICKER_LABELS, ...labels }}
              onCancel={closeDropdown}
              onApply={(time) => {
                // Closing first does no harm to the check in apply, which still sees the initial
                // of this render.
                closeDropdown()
                apply(time)
              }}
            />
          )}
        />
      </Div>
      <StatusMark status={status} />
    </ControlLine>
  )
}
