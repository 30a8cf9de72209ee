import { useEffectEvent, useLayoutEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { Alert } from '@/design/foundation/feedback/Alert'
import { Div } from '@/design/foundation/styling/primitives'
import { useUnit } from '@/runtime/site/UnitProvider'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { getDefaultEdfChoice } from '@/unit/updates/edfFileLists'
import { UnitUpdateProgressRow } from '../install/UnitUpdateProgressRow'
import { useSoftwareUpdate } from '../state/SoftwareUpdateProvider'
import { EdfFileTable } from './EdfFileTable'
import type { EdfFiles, EdfSource } from './useEdfFiles'

/** All in which the selection for newer units differs from that for G03 and G08 units. */
export interface EdfKind {
  useFiles: (source: EdfSource) => EdfFiles
  /** The key of the install button's tooltip while a unit is loading. */
  loadingHint?: string
  testIds: { tabs: string; search: string; table: string }
}

interface EdfFilePanelProps {
  kind: EdfKind
  unit: UnitRecord
  file: File
  /** A hidden panel draws nothing, but goes on loading. */
  hide: boolean
  onFailure: (message: string) => void
}

/** One unit's files. As soon as they are known, the unit has a choice in the wizard's state. */
export function EdfFilePanel({ kind, unit, file, hide, onFailure }: EdfFilePanelProps) {
  const { t } = useTranslation()
  const { getFirstValidUrl } = useUnit()
  const { updateType, selectedEdfFiles, setSelectedEdfFilesForUnit } = useSoftwareUpdate()
  const { useFiles, testIds } = kind
  const { progress, rows, failure } = useFiles({ unit, url: getFirstValidUrl(unit), file })
  const chosen = selectedEdfFiles[unit.unit_addr]

  const report = useEffectEvent(onFailure)
  useLayoutEffect(() => {
    if (failure) report(failure)
  }, [failure])
  useLayoutEffect(() => {
    if (rows && !chosen) setSelectedEdfFilesForUnit(unit.unit_addr, getDefaultEdfChoice(rows))
  }, [rows, chosen, unit.unit_addr, setSelectedEdfFilesForUnit])

  if (rows && chosen) {
    const onChoose = (names: string[]) => setSelectedEdfFilesForUnit(unit.unit_addr, names)
    return <EdfFileTable {...{ rows, chosen, onChoose, hide, testIds }} />
  }
  if (hide) return null
  return (
    <Div mt="16px">
      {failure ? (
        <Alert type="error" testId="error-Alert" message={`${t('t3155')}  ${failure}`} />
      ) : (
        <UnitUpdateProgressRow
          {...{ unit, updateType }}
          progressText={t('t3159')}
          progressBarCompletion={progress}
        />
      )}
    </Div>
  )
}
