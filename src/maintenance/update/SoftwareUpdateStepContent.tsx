import { type ComponentType, useEffect, useRef } from 'react'
import { Steps } from '@/design/components/steps/Steps'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { EdfPackageFileSelectStep, Hm60EdfFileSelectStep } from './edf/EdfFileSelectStep'
import {
  DatabaseImportMultiUnitUpdate,
  Hm60EdfMultiUnitUpdate,
  MultiUnitUpdateProgress,
} from './install/InstallStep'
import { useSoftwareUpdate } from './state/SoftwareUpdateProvider'
import type { SoftwareUpdateStepId } from './state/steps'
import { LatestSoftwareDownloadStep } from './steps/DownloadStep'
import { SoftwareUploadStep } from './steps/SoftwareUploadStep'
import { UpdateMethodStep } from './steps/UpdateMethodStep'

/** None is loaded on demand: a unit that serves these pages cannot do so while it restarts. */
const STEP_SCREENS: Record<SoftwareUpdateStepId, ComponentType> = {
  'upload-1': SoftwareUploadStep,
  'upload-select-1': EdfPackageFileSelectStep,
  'upload-2': MultiUnitUpdateProgress,
  'download-1': LatestSoftwareDownloadStep,
  'download-select-1': EdfPackageFileSelectStep,
  'download-2': MultiUnitUpdateProgress,
  'hm60-upload-1': SoftwareUploadStep,
  'hm60-upload-select-1': Hm60EdfFileSelectStep,
  'hm60-upload-2': Hm60EdfMultiUnitUpdate,
  'hm60-edf-download-1': LatestSoftwareDownloadStep,
  'hm60-edf-download-select-1': Hm60EdfFileSelectStep,
  'hm60-edf-download-2': Hm60EdfMultiUnitUpdate,
  'hm60-db-import-2': DatabaseImportMultiUnitUpdate,
}

export function SoftwareUpdateStepContent() {
  const { step, stepNumber, totalStepsNumber } = useSoftwareUpdate()
  const { md } = spacingPx(useTheme())
  const Screen = step ? STEP_SCREENS[step] : UpdateMethodStep

  // The control that led here is gone, and the keyboard would go on behind the dialog.
  const box = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (stepNumber) box.current?.focus()
  }, [stepNumber])

  return (
    <>
      <Steps activeStep={stepNumber} styles={{ root: { flex: 'none', mx: md, mt: md } }}>
        {Array.from({ length: totalStepsNumber }, (_, index) => (
          <Steps.Step key={index} />
        ))}
      </Steps>
      <Div
        key={step}
        ref={box}
        tabIndex={-1}
        display="flex"
        flexDirection="column"
        flex="1 1 auto"
        minHeight={0}
        p={md}
        overflow="auto"
        outline="none"
      >
        <Screen />
      </Div>
    </>
  )
}
