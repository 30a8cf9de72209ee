import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Alert } from '@/design/foundation/feedback/Alert'
import { Div } from '@/design/foundation/styling/primitives'
import { useHoldLostSessionLogout } from '@/runtime/session/lostSession'
import { useEndLogin } from '@/runtime/session/useEndLogin'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { isEmbedded } from '@/runtime/settings/settings'
import { TiledUnits } from '@/runtime/site/TiledUnits'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { UpdateType } from '@/unit/updates/updateTypes'
import { isCompatibleSecurityMode } from '@/unit/wire/metadata'
import { stripXmlCgi } from '@/unit/wire/urls'
import { useSoftwareUpdate } from '../state/SoftwareUpdateProvider'
import { useStepButtons } from '../state/useStepButtons'
import { isSameUnit, type StepButton } from '../state/wizardState'
import type { InstallState } from './installHooks'
import { UnitInstallRow } from './UnitInstallRow'

export function MultiUnitUpdateProgress() {
  return <InstallStep canFinishByLogout />
}

export function Hm60EdfMultiUnitUpdate() {
  return <InstallStep />
}

export const DatabaseImportMultiUnitUpdate = Hm60EdfMultiUnitUpdate

/** Updates the chosen units one after another. A failure stops the run until the user decides. */
function InstallStep({ canFinishByLogout = false }) {
  const { t } = useTranslation()
  const endLogin = useEndLogin()
  const wizard = useSoftwareUpdate()
  const { currentUnitUpdate, startRun, isResetDisabled, setResetDisabled, reloadPage } = wizard
  const [shouldLogout, setShouldLogout] = useState(false)
  const [isTidyingUp, setTidyingUp] = useState(false)

  // A unit that has restarted knows no session, and a poll must not end the run for that.
  useHoldLostSessionLogout(true, () => setShouldLogout(true))
  useEffect(startRun, [startRun])

  function follow(unit: UnitRecord, { phase, shouldLogout }: InstallState) {
    if (shouldLogout) setShouldLogout(true)
    setTidyingUp(phase === 'failing')
    if (phase === 'completed') wizard.setNextUnitUpdate(unit)
    if (phase === 'failing' || phase === 'failed') wizard.addFailedUnitUpdate(unit)
  }

  const failedUnit = wizard.failedUnitUpdates.find((unit) => isSameUnit(unit, currentUnitUpdate))
  const isAtEnd = wizard.allUnitsUpdated || (failedUnit !== undefined && wizard.isLastUnitUpdate)
  const isGuarded = !isAtEnd || isTidyingUp
  useEffect(() => {
    if (isResetDisabled !== isGuarded) setResetDisabled(isGuarded)
  }, [isGuarded, isResetDisabled, setResetDisabled])

  function listButtons(): StepButton[] {
    const finish = () => {
      const endsLogin = canFinishByLogout && shouldLogout
      if (endsLogin) endLogin()
      // A unit that serves these pages has new ones by now, and no longer the scripts of the old.
      if (!endsLogin || isEmbedded) reloadPage()
    }
    if (isAtEnd) return [{ children: t('t430'), variant: 'primary', onClick: finish }]
    if (!failedUnit) return []
    const goOn = () => wizard.setNextUnitUpdate(failedUnit)
    return [
      { children: t('t45'), variant: 'secondary', onClick: reloadPage },
      { children: t('t812'), variant: 'primary', onClick: goOn },
    ]
  }
  useStepButtons(listButtons().map((button) => ({ ...button, disabled: isTidyingUp })))

  return (
    <Div display="flex" flexDirection="column" flex="1" width="100%" minHeight={0}>
      <SessionEndWarning />
      <TiledUnits
        units={wizard.selectedUnits}
        title={t(wizard.isDBUpdateFlow ? 't3190' : 't3021')}
        content={(unit) => <UnitInstallRow unit={unit} onPhase={(state) => follow(unit, state)} />}
      />
    </Div>
  )
}

function SessionEndWarning() {
  const { t } = useTranslation()
  const { url } = useXmlUrl()
  const { updateType, selectedUnits, units, isLastUnitUpdate } = useSoftwareUpdate()
  const isShown =
    updateType === UpdateType.EPK &&
    isLastUnitUpdate &&
    !isSameUnit(selectedUnits[0], units[0]) &&
    !isCompatibleSecurityMode(stripXmlCgi(url))

  if (!isShown) return null
  return (
    <Div flex="none" mb={2}>
      <Alert type="warning" testId="warning-Alert" message={t('t3639')} />
    </Div>
  )
}
