import { FormProvider, useForm } from 'react-hook-form'
import { useTranslation } from 'react-i18next'
import { FileInput } from '@/design/components/forms/FileInput'
import { Alert } from '@/design/foundation/feedback/Alert'
import { Div, Form, P } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { TiledUnits } from '@/runtime/site/TiledUnits'
import { UpdateType } from '@/unit/updates/updateTypes'
import { useSoftwareUpdate } from '../state/SoftwareUpdateProvider'
import { useStepButtons } from '../state/useStepButtons'
import { UnitVersionPanel } from '../versions/UnitVersionPanel'
import { UNIT_LIST_STYLES } from './unitListStyles'

/** Takes the package from this computer. Nothing is sent before the next step. */
export function SoftwareUploadStep() {
  const { t } = useTranslation()
  const theme = useTheme()
  const { sm, md } = spacingPx(theme)
  const wizard = useSoftwareUpdate()
  const { updateType, selectedUnits, isDBUpdateFlow, acceptedFileType } = wizard
  const form = useForm<{ file: File }>({ mode: 'onChange' })
  const file = form.watch('file')
  const isAccepted = (file: File) => acceptedFileType.split(',').some((ending) => has(file, ending))
  const isValid = Boolean(file) && isAccepted(file)

  function submit() {
    wizard.setFile(file)
    wizard.setIsQ47ToHM60A(updateType === UpdateType.DPK && has(file, '.q47'))
    const isOlderImport = wizard.isHM60 && updateType === UpdateType.Q47
    wizard.setStep(isOlderImport ? 'hm60-db-import-2' : wizard.nextStep)
  }

  useStepButtons([
    isDBUpdateFlow
      ? { children: t('t45'), variant: 'secondary', onClick: wizard.reset }
      : { children: t('t116'), variant: 'secondary', onClick: () => wizard.setFlow(undefined) },
    {
      children: t(isDBUpdateFlow ? 't3027' : 't3031'),
      variant: 'primary',
      disabled: !isValid,
      onClick: submit,
    },
  ])

  const unitsTitle = selectedUnits.length > 1 ? 't3073' : 't3074'
  return (
    <>
      <Div>
        <TiledUnits
          units={selectedUnits}
          title={t(isDBUpdateFlow ? 't3038' : unitsTitle)}
          content={(unit) => <UnitVersionPanel {...{ unit, updateType }} />}
          styles={UNIT_LIST_STYLES}
        />
      </Div>
      <FormProvider {...form}>
        <Form testId="software-update-upload-form" onSubmit={(event) => event.preventDefault()}>
          <P mt={sm} mb={sm}>
            {t(isDBUpdateFlow ? 't3038' : 't3009')}
          </P>
          <Div p={md} border={`1px solid ${theme.palette.divider}`}>
            <FileInput
              name="file"
              accept={acceptedFileType}
              rules={{
                required: 'Minimum one file is required',
                validate: (file: File) => isAccepted(file) || 'File is not valid',
              }}
            />
          </Div>
        </Form>
      </FormProvider>
      {isDBUpdateFlow && isValid && (
        <Alert
          type="warning"
          message={t('t3039')}
          styles={{ root: { flex: 'none', mt: md, mb: 0 } }}
        />
      )}
    </>
  )
}

/** Whatever the case, as the browser's file chooser has it. */
function has({ name }: File, ending: string) {
  return name.toLowerCase().includes(ending)
}
