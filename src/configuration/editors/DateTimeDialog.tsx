/*
 * Lets the user change the date, the time or both of a row, or take over the current time with one
 * button. Only the touched parts are kept in state, laid over the stored clock for display. On
 * saving, a part left alone is taken from a fresh reading of the row, so the order is reread,
 * merge, then onSave, all inside editor.save, which drives the status that the dialog frame shows.
 */
import { useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { DateRangePicker } from '@/design/components/date-range-picker/DateRangePicker'
import { Button } from '@/design/foundation/buttons/Button'
import { Alert } from '@/design/foundation/feedback/Alert'
import { FieldFrame } from '@/design/foundation/inputs/FieldFrame'
import { fieldHeight, verticalPadding } from '@/design/foundation/inputs/fieldLook'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { getCurrentDateTimeParts, getHourFormat } from '@/unit/menus/itemTimes'
import { getWallClock, toWallClockChange, type WallClock } from '@/unit/menus/wallClock'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { isCompatibleSecurityMode } from '@/unit/wire/metadata'
import { stripXmlCgi } from '@/unit/wire/urls'
import { ConfigurationTimeInput } from '../rows/ConfigurationTimeInput'
import type { EditorProps } from '../rows/rowTypes'
import { EditorDialog } from './EditorDialog'
import { FieldLine, FieldStack } from './fieldLayout'
import type { DialogEditor } from './useDialogEditor'
import { useRereadRow } from './useRereadRow'

interface DateTimeDialogProps extends EditorProps {
  editor: DialogEditor
  stored: WallClock
}

/**
 * Serves both the picker and its label, so the order that the user is told cannot differ from the
 * one in use.
 */
const DATE_FORMAT = 'MM/DD/YY'

export function DateTimeDialog(props: DateTimeDialogProps) {
  const { item, getList, onSave, editor, stored } = props
  const { t } = useTranslation()
  const theme = useTheme()
  const timeId = useId()
  // Needed only for the choice of the warning under the fields; the save itself goes through
  // onSave.
  const unitUrl = stripXmlCgi(getUnitUrl(useXmlUrl().url, getList().unit))
  const reread = useRereadRow(props)
  // The rest goes on with the unit's clock, which a save would else put back.
  const [edited, setEdited] = useState<Partial<WallClock>>({})
  // For display alone: an untouched part follows the stored prop when that changes.
  const clock = { ...stored, ...edited }

  async function save() {
    await editor.save(async () => {
      // With both parts edited nothing is missing, and the extra reading is spared.
      const isWhole = edited.date && edited.time
      const held = isWhole ? clock : await reread(item, getWallClock)
      // The edits go last, so they win over what was read. If the row opened at 10:15 and only the
      // date was changed, a reading of 10:17 sends the new date with 10:17.
      return onSave(item, toWallClockChange({ ...held, ...edited }))
    })
    // Dropped once the save has settled, so a dialog that is still open shows the stored clock
    // again.
    setEdited({})
  }

  return (
    <EditorDialog editor={editor} title={t('t83')} onSubmit={() => void save()}>
      <FieldStack>
        <FieldLine>
          <DateRangePicker
            disableRange
            allowFutureDates
            // The row has the day first, so the order has to be said.
            label={`${t('t647')} (${DATE_FORMAT})`}
            dateFormat={DATE_FORMAT}
            startDate={clock.date}
            endDate={clock.date}
            onChange={({ startDate }) => startDate && setEdited({ ...edited, date: startDate })}
          />
          <FieldFrame
            label={t('t3184')}
            inputId={timeId}
            shouldFloat
            styles={{ label: { zIndex: 1 } }}
          >
            <ConfigurationTimeInput
              id={timeId}
              label={t('t3184')}
              height={fieldHeight(theme)}
              {...verticalPadding(theme, { label: t('t3184') })}
              format={getHourFormat(item)}
              value={clock.time}
              onChange={(time) => setEdited({ ...edited, time })}
            />
          </FieldFrame>
        </FieldLine>
        <Button
          variant="tertiary-outlined"
          small
          onClick={() => setEdited(getCurrentDateTimeParts())}
        >
          {t('t859')}
        </Button>
        {!isCompatibleSecurityMode(unitUrl) && (
          <Alert type="warning" message={t('t3776')} styles={{ root: { mb: 0 } }} />
        )}
      </FieldStack>
    </EditorDialog>
  )
}
