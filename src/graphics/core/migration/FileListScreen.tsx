/*
 * Lists the graphics found on the unit and lets the user tick those to migrate. The rows come from
 * the migration's state, and the ticks go back into it, so they outlast a redraw and a change of
 * rows. From rows and ticks follows whether OK is disabled, shows an alert or confirms the choice.
 */
import type { TFunction } from 'i18next'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Alert } from '@/design/foundation/feedback/Alert'
import { P } from '@/design/foundation/styling/primitives'
import { bytesToImageDataUrl } from '@/lib/base64'
import { MAX_CLOUD_VIEWS, ViewSource } from '@/unit/graphics/constants'
import { isPlan, type MigrationFile } from '@/unit/graphics/migration/storeViews'
import type { FlpView } from '@/unit/graphics/points/pointDrawings'
import { ChoiceList, type ChoiceRow, STAYS_IN_VIEW } from './ChoiceList'
import { useGraphicMigration } from './GraphicMigrationProvider'
import { MigrationDisplayOptions } from './MigrationDisplayOptions'
import { type ScreenProps, useCancelButton, Waiting } from './screens'
import { useDialogButtons } from './useDialogButtons'

/** Both while the unit is read and afterwards, so that what the user has ticked early stays ticked. */
export function FileListScreen({ storage }: ScreenProps) {
  const { t } = useTranslation()
  const migration = useGraphicMigration()
  const { fileList, setFileList } = migration
  const [wasRefused, setRefused] = useState(false)
  const rows = listRows(migration, t)

  const isOverLimit = fileList.length > MAX_CLOUD_VIEWS - (storage?.getViews().length ?? 0)
  // With the storage already over its limit even an empty choice would count as too many, and OK
  // would be disabled instead of asking for a file.
  const hasTooMany = fileList.length > 0 && isOverLimit
  const isReading = rows.some(({ file }) => !file)
  const obstacle = isReading ? t('t3033') : fileList.length === 0 && `${t('t3008')}. ${t('t335')}`
  // Set while rendering, so an alert that has lost its reason is not drawn; the condition keeps
  // this from repeating.
  if (wasRefused && !obstacle) setRefused(false)

  const cancel = useCancelButton()
  const ok = {
    text: t('t44'),
    variant: 'primary' as const,
    disabled: hasTooMany,
    toolTip: hasTooMany ? t('t3571') : undefined,
    // OK stays enabled despite an obstacle, since the click is what brings up the reason.
    onClick: () => (obstacle ? setRefused(true) : migration.okCallBack(true)),
  }
  useDialogButtons(migration.setButtonProps, rows.length > 0 ? [cancel, ok] : [cancel])

  if (rows.length === 0) return migration.isLoading ? <Waiting /> : <P>{t('t3137')}</P>
  return (
    <>
      <P mt={0}>{t('t3035')}</P>
      {wasRefused && <Alert type="error" message={obstacle} styles={STAYS_IN_VIEW} />}
      <ChoiceList rows={rows} chosen={fileList} onChange={setFileList} />
      {rows.some(({ file }) => !file || isPlan(file)) && (
        <MigrationDisplayOptions
          options={migration.displayParamList}
          onChange={migration.setDisplayParamList}
        />
      )}
    </>
  )
}

function listRows(
  migration: ReturnType<typeof useGraphicMigration>,
  t: TFunction,
): ChoiceRow<MigrationFile>[] {
  // During this step a file without content yet gives a row with only a name, which the list shows
  // as being read.
  if (migration.modalContentState === 'migration') {
    return migration.parsedFileStatus.map(({ name, fileContent }) =>
      fileContent ? rowOf(fileContent) : { name },
    )
  }
  // Two projects may list the same plan.
  const plans = new Set(migration.parsedProjFiles.flatMap(({ flpFiles }) => flpFiles))
  const records = migration.parsedScadaFiles.map((file) => ({
    name: file.name,
    file,
    refusal: file.source === ViewSource.SM_View ? t('t3834') : undefined,
  }))
  return [...[...plans].map(rowOf), ...records]
}

/** A picture is megabytes, and every tick draws the list again. */
const planRows = new WeakMap<FlpView, ChoiceRow<MigrationFile>>()

/**
 * The row is kept for as long as its plan exists, so the picture is encoded once and not with
 * every tick.
 */
function rowOf(file: FlpView) {
  const row = planRows.get(file) ?? {
    name: file.filename,
    file,
    thumbnail: bytesToImageDataUrl(file.imageParsed, 'jpeg').base64Src,
  }
  planRows.set(file, row)
  return row
}
