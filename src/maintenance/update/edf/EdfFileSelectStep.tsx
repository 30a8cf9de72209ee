import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Div } from '@/design/foundation/styling/primitives'
import { Tab } from '@/design/foundation/tabs/Tab'
import { Tabs } from '@/design/foundation/tabs/Tabs'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { getUnitLabelText } from '@/unit/site/unitRecord'
import { useSoftwareUpdate } from '../state/SoftwareUpdateProvider'
import { useStepButtons } from '../state/useStepButtons'
import { EdfFilePanel, type EdfKind } from './EdfFilePanel'
import { useEdfPackageFiles, useHm60EdfFiles } from './useEdfFiles'

const EPK: EdfKind = {
  useFiles: useEdfPackageFiles,
  loadingHint: 't3833',
  testIds: {
    tabs: 'softwareUpdateDownloadSelect-tabs',
    search: 'softwareUpdate-searchInput',
    table: 'softwareUpdate-downloadSelectStep-tableVirtualizedInfinite',
  },
}

const ED3: EdfKind = {
  useFiles: useHm60EdfFiles,
  testIds: {
    tabs: 'softwareUpdateDownloadSelect_HM60_tabs',
    search: 'softwareUpdate-HM60-searchInput',
    table: 'softwareUpdate-downloadSelectStep-HM60-tableVirtualizedInfinite',
  },
}

export function EdfPackageFileSelectStep() {
  return <EdfFileSelectStep kind={EPK} />
}

export function Hm60EdfFileSelectStep() {
  return <EdfFileSelectStep kind={ED3} />
}

/** A tab for each unit. All units load at once, whichever tab is open. */
function EdfFileSelectStep({ kind }: { kind: EdfKind }) {
  const { palette } = useTheme()
  const { file, selectedUnits } = useSoftwareUpdate()
  const [activeTab, setActiveTab] = useState(0)
  const [failures, setFailures] = useState<Record<string, string>>({})
  useInstallButtons(failures, kind.loadingHint)
  if (!file) return null

  return (
    <Div display="flex" flexDirection="column" flex="1" width="100%" minHeight={0}>
      {selectedUnits.length > 1 && (
        <Tabs
          testId={kind.testIds.tabs}
          value={activeTab}
          onChange={setActiveTab}
          styles={{ root: { flex: 'none' } }}
        >
          {selectedUnits.map((unit, index) => (
            <Tab
              key={unit.unit_addr}
              tab={getUnitLabelText(unit)}
              // Or a failure behind another tab would first show in the install.
              icon={failures[unit.unit_addr] ? ICON.ERROR_CIRCLE : undefined}
              styles={{ iconContainer: { bg: palette.error.main } }}
              props={{ a: { testId: `tab-${index}` } }}
            />
          ))}
        </Tabs>
      )}
      {selectedUnits.map((unit, index) => (
        <EdfFilePanel
          key={unit.unit_addr}
          {...{ kind, unit, file }}
          hide={index !== activeTab}
          onFailure={(message) => setFailures((known) => ({ ...known, [unit.unit_addr]: message }))}
        />
      ))}
    </Div>
  )
}

/** No install may reach a unit with half a package, or with nothing to install. */
function useInstallButtons(failures: Record<string, string>, loadingHint: string | undefined) {
  const { t } = useTranslation()
  const wizard = useSoftwareUpdate()
  const { selectedUnits, selectedEdfFiles, setResetDisabled } = wizard
  const remaining = selectedUnits.filter(({ unit_addr }) => !failures[unit_addr])
  const isLoading = remaining.some(({ unit_addr }) => !selectedEdfFiles[unit_addr])
  const unchosen = remaining.filter(({ unit_addr }) => selectedEdfFiles[unit_addr]?.length === 0)

  useEffect(() => {
    if (!isLoading) return
    setResetDisabled(true)
    return () => setResetDisabled(false)
  }, [isLoading, setResetDisabled])

  const units = unchosen.map(getUnitLabelText).join(', ')
  const message = isLoading ? loadingHint && t(loadingHint) : units && t('t4542', { units })
  useStepButtons([
    { children: t('t45'), variant: 'secondary', onClick: wizard.reloadPage },
    {
      children: t('t2263'),
      variant: 'primary',
      disabled: isLoading || remaining.length === 0 || unchosen.length > 0,
      toolTip: message ? { message, placement: 'top' } : undefined,
      onClick() {
        wizard.setEdfFailures(failures)
        wizard.setStep(wizard.nextStep)
      },
    },
  ])
}
