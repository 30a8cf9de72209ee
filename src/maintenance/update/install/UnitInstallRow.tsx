import { useEffect, useEffectEvent, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { Div } from '@/design/foundation/styling/primitives'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUnit } from '@/runtime/site/UnitProvider'
import { useRereadInstalledVersions } from '@/runtime/updates/useSoftwareVersions'
import type { LoginUser } from '@/unit/session/user'
import { isOlderGeneration } from '@/unit/site/generations'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { updateEdfFiles } from '@/unit/updates/edfInstall'
import { importDatabase, installEdfPackage } from '@/unit/updates/olderUnitInstalls'
import { installSoftware } from '@/unit/updates/softwareInstall'
import { UpdateType } from '@/unit/updates/updateTypes'
import { useSoftwareUpdate } from '../state/SoftwareUpdateProvider'
import { isSameUnit } from '../state/wizardState'
import { type Install, type InstallState, useInstall } from './installHooks'
import { COMPLETED_KEYS, describeInstallFailure, stageKeyOf } from './installTexts'
import { UnitUpdateProgressRow } from './UnitUpdateProgressRow'

interface UnitInstallRowProps {
  unit: UnitRecord
  /** Hears the state whenever its phase changes. */
  onPhase: (state: InstallState) => void
}

/** Runs the install of one unit when its turn has come, whatever the kind. */
export function UnitInstallRow({ unit, onPhase }: UnitInstallRowProps) {
  const { t } = useTranslation()
  const { user } = useAuth()
  const url = useUnit().getFirstValidUrl(unit)
  const wizard = useSoftwareUpdate()
  const { updateType } = wizard
  const isCurrent = isSameUnit(unit, wizard.currentUnitUpdate)
  const rereadVersions = useRereadInstalledVersions()
  const state = useInstall(url, isCurrent, async (url, report) => {
    try {
      return await installOf(wizard, unit, user)(url, report)
    } finally {
      rereadVersions(url)
    }
  })
  const { phase, stage, percent = 0 } = state

  const row = useRef<HTMLDivElement>(null)
  const tellPhase = useEffectEvent(() => onPhase(state))
  useEffect(() => {
    if (phase === 'waiting') return
    // In a long list, a failure would otherwise stop the run out of sight.
    row.current?.scrollIntoView({ block: 'nearest' })
    tellPhase()
  }, [phase])

  const isCompleted = phase === 'completed'
  const isFailed = phase === 'failing' || phase === 'failed'
  const key = isCompleted ? COMPLETED_KEYS[updateType] : stage && stageKeyOf(stage, updateType)
  return (
    <Div ref={row} width="100%">
      <UnitUpdateProgressRow
        {...{ unit, updateType, isCompleted, isFailed }}
        progressText={
          isFailed ? describeInstallFailure(state, phase === 'failed', t) : key && t(key)
        }
        progressBarCompletion={percent}
        installedVersion={state.version}
      />
    </Div>
  )
}

function installOf(
  wizard: ReturnType<typeof useSoftwareUpdate>,
  unit: UnitRecord,
  user: LoginUser | null,
): Install {
  const { updateType, file, backUpFiles, isQ47ToHM60A, installTimeout: timeout } = wizard
  const fileNames = wizard.selectedEdfFiles[unit.unit_addr] ?? []
  const edfFailure = wizard.edfFailures[unit.unit_addr]
  const isOlderUnit = isOlderGeneration([unit])
  const records = wizard.hm60InstallFiles ?? []

  return (url, report) => {
    if (edfFailure !== undefined) throw new Error('t3155', { cause: edfFailure })
    if (!file) throw new Error('t3014')
    switch (updateType) {
      case UpdateType.EPK:
        return updateEdfFiles({ url, user, fileNames, timeout }, report)
      case UpdateType.ED3:
        return installEdfPackage({ url, user, fileNames, records, timeout }, report)
      case UpdateType.Q47:
        return importDatabase({ url, user, file, unit, timeout }, report)
      default:
        return installSoftware(
          { url, user, updateType, file, backUpFiles, isQ47ToHM60A, isOlderUnit },
          report,
        )
    }
  }
}
