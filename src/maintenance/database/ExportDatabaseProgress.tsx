/*
 * Runs one export when it mounts and shows how far it is. The command needs a URL, waits for the
 * unit to answer and then fetches the file, while a callback moves the bar. Success saves the
 * bytes and failure raises a notice; both then call onFinished, without which the dialog around it
 * would stay in its running stage.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ProgressBar } from '@/design/components/progress/ProgressBar'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { saveFile } from '@/lib/saveFile'
import { describeFailure, useNotices } from '@/runtime/hooks/useNotices'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { fetchDatabaseFile, getDatabaseExportFileName } from '@/unit/files/databaseExport'
import { requireAnswer } from '@/unit/site/absentUnits'
import { getUnitLabelText, type UnitRecord } from '@/unit/site/unitRecord'

interface ExportDatabaseProgressProps {
  unit: UnitRecord
  /** None for a unit without a valid address. */
  url: string | undefined
  /** After a failure too. */
  onFinished: () => void
}

/** Exports the unit's database as soon as it is shown, and saves it. */
export function ExportDatabaseProgress({ unit, url, onFinished }: ExportDatabaseProgressProps) {
  const { t } = useTranslation()
  const theme = useTheme()
  const { user } = useAuth()
  const { showError } = useNotices()
  // Taken once at mount, so the name on screen and the name of the saved file are the same,
  // however often this renders.
  const [fileName] = useState(() => getDatabaseExportFileName(unit))
  const [progress, setProgress] = useState(0)
  const [isSaved, setSaved] = useState(false)

  const { run, error } = useUserCommand(
    async () => {
      // Thrown inside the command, so a missing address ends in onFailure like any failed request.
      if (!url) throw new Error('t4510')
      await requireAnswer(url)
      return fetchDatabaseFile({ url, unit, user, progressCb: setProgress })
    },
    {
      failureNotice: false,
      onSuccess(bytes) {
        saveFile(new Blob([bytes], { type: 'application/octet-stream' }), fileName)
        setSaved(true)
        onFinished()
      },
      // This notice names the unit and stands in for the command's own, which failureNotice turns
      // off.
      onFailure(error) {
        const failure = describeFailure(error, t)
        const text = t('t4490', { unit: getUnitLabelText(unit), failure })
        showError(text, { title: 't2271', testId: 'exportDB-notification' })
        onFinished()
      },
    },
  )
  // Wrapped so that the effect below can leave run out of its dependencies. If it were one, a new
  // run function after a progress update could start the export again.
  const start = useEffectEvent(run)
  useEffect(() => void start(), [])

  const hasFailed = Boolean(error)
  // False until the export has ended, which leaves the bar at its real progress with the running
  // text. A failure at progress 40 fills the bar to 100 and marks it as failed.
  const outcome = hasFailed ? 't2271' : isSaved && 't3076'
  return (
    <div role="status">
      <ProgressBar
        progress={outcome ? 100 : progress}
        text={t(outcome || 't2270')}
        failure={hasFailed}
      />
      <Div
        mt={spacingPx(theme).md}
        fontSize={theme.typography.fontSizeSmall}
        color={theme.palette.text.secondary}
      >
        {t('t2272')}
      </Div>
      <Div wordWrap="break-word">{fileName}</Div>
    </div>
  )
}
