/*
 * Offers the graphics found in the archive for choosing and passes the choice on to the provider.
 * The choice itself is local state; the parsed files, the thumbnails and the dialog's buttons live
 * in the provider. How many may be chosen follows from takenPlaces, and with no free place a plain
 * text replaces the list.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Alert } from '@/design/foundation/feedback/Alert'
import { P } from '@/design/foundation/styling/primitives'
import { MAX_LOCAL_VIEWS } from '@/unit/graphics/constants'
import type { LocalGraphic } from '@/unit/graphics/migration/localImport'
import { ChoiceList, STAYS_IN_VIEW } from '../../../core/migration/ChoiceList'
import { useLocalViewModal } from '../../../core/migration/GraphicLocalViewModalProvider'
import { useDialogButtons } from '../../../core/migration/useDialogButtons'
import { SecurityLevelWarning } from '../../frame/SecurityLevelWarning'
import type { StepProps } from './steps'

export function LocalImportSelection({ takenPlaces, securityEnforcementLevel, close }: StepProps) {
  const { t } = useTranslation()
  const flow = useLocalViewModal()
  const [chosen, setChosen] = useState<LocalGraphic[]>([])
  const [wasRefused, setRefused] = useState(false)
  // Cut off at zero: with a limit of 20 and 22 places taken, -2 would slip past the freePlaces ===
  // 0 checks.
  const freePlaces = Math.max(MAX_LOCAL_VIEWS - takenPlaces, 0)
  // The list does not stop the user from choosing too many. Instead the confirm button is
  // disabled, and its tooltip gives the reason.
  const hasTooMany = chosen.length > freePlaces

  function choose(files: LocalGraphic[]) {
    setChosen(files)
    setRefused(false)
  }

  function confirm() {
    // The button stays active without a choice, so that pressing it can bring up the alert. The
    // next change of the choice takes the alert away.
    if (chosen.length === 0) return setRefused(true)
    // The list is handed over before okCallBack lets the flow go on, since later steps and the
    // closing of the dialog read it.
    flow.setFileList(chosen)
    flow.okCallBack(true)
  }

  // Registered before the early return below, as a hook must be. With no free place the dialog
  // therefore still has both buttons, the primary one disabled.
  useDialogButtons(flow.setButtonProps, [
    { text: t('t45'), variant: 'secondary', onClick: close },
    {
      text: t('t44'),
      variant: 'primary',
      disabled: hasTooMany || freePlaces === 0,
      toolTip: hasTooMany ? t('t3571') : undefined,
      onClick: confirm,
    },
  ])

  if (freePlaces === 0) return <P mt={0}>{t('t3572')}</P>
  // The index counts across all projects: if the first holds 2 files, the first file of the second
  // has index 2. showImportImages must be in this same flattened order, or thumbnails would appear
  // beside the wrong names.
  const rows = flow.parsedProjFiles
    .flatMap(({ vizFiles }) => vizFiles)
    .map((file, at) => ({ name: file.filename, file, thumbnail: flow.showImportImages[at] }))
  return (
    <>
      <SecurityLevelWarning currentSecurityLevel={securityEnforcementLevel} />
      <P mt={0}>{t('t3035')}</P>
      {wasRefused && (
        <Alert type="error" message={`${t('t3008')}. ${t('t335')}`} styles={STAYS_IN_VIEW} />
      )}
      <ChoiceList {...{ rows, chosen }} onChange={choose} thumbnailSize={60} />
    </>
  )
}
