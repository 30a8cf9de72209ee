import { type PropsWithChildren, useCallback, useLayoutEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { SystemTile } from '@/design/components/tiles/SystemTile'
import { Alert } from '@/design/foundation/feedback/Alert'
import { Tooltip } from '@/design/foundation/feedback/Tooltip'
import { ICON } from '@/design/foundation/icons/glyphs'
import { ControlledCheckbox } from '@/design/foundation/inputs/Checkbox'
import { Div, Label, Span } from '@/design/foundation/styling/primitives'
import { Heading5 } from '@/design/foundation/text/Headings'
import { OutsideLink } from '@/design/foundation/text/OutsideLink'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { SECURITY_ADVICE_URL } from '@/runtime/settings/addresses'
import { getEntryAddress, getEntryLabel, isUnit, useSiteEntries } from '@/runtime/site/siteEntries'
import { TiledUnits } from '@/runtime/site/TiledUnits'
import { useSoftwareVersions } from '@/runtime/updates/useSoftwareVersions'
import { SESSION_UPDATE_ALERT_VERSION } from '@/unit/site/generations'
import { isUpdateForUnit, UpdateType } from '@/unit/updates/updateTypes'
import { UnitRadioList } from '../../UnitRadioList'
import { useSoftwareUpdate } from '../state/SoftwareUpdateProvider'
import { isSameUnit } from '../state/wizardState'
import { UnitVersionPanel } from '../versions/UnitVersionPanel'
import { UNIT_LIST_STYLES } from './unitListStyles'

/** The first step: which units, and where the package comes from. */
export function UpdateMethodStep() {
  const { t } = useTranslation()
  const wizard = useSoftwareUpdate()
  const { updateType, isDBUpdateFlow, shownUnit, selectedUnits, setSelectedUnits } = wizard
  const { isSingleNetwork } = useSiteEntries()
  const isSystemSoftware = updateType === UpdateType.SPK

  const takesShownUnit = (isDBUpdateFlow || isSingleNetwork) && selectedUnits.length === 0
  useLayoutEffect(() => {
    if (takesShownUnit) setSelectedUnits([shownUnit])
  }, [takesShownUnit, shownUnit, setSelectedUnits])

  const [needsAdvice, setNeedsAdvice] = useState(false)
  const noteVersion = useCallback((version: string) => {
    if (version === SESSION_UPDATE_ALERT_VERSION) setNeedsAdvice(true)
  }, [])

  return (
    <>
      {isDBUpdateFlow ? <ChoiceOfOneUnit /> : <ChoiceOfUnits onVersion={noteVersion} />}
      {isSystemSoftware && <BackupBox />}
      <MethodTiles />
      {needsAdvice && (
        <Div testId="session-update-alert">
          <Warning>
            <div>{t('t3679')}</div>
            <OutsideLink href={SECURITY_ADVICE_URL}>{t('t3680')}</OutsideLink>
          </Warning>
        </Div>
      )}
      {isSystemSoftware && <Warning>{t('t3007')}</Warning>}
      {needsAdvice && <Warning>{t('t3677')}</Warning>}
    </>
  )
}

function ChoiceOfOneUnit() {
  const { t } = useTranslation()
  const { updateType, selectedUnits, setSelectedUnits } = useSoftwareUpdate()
  return (
    <div>
      <Heading5 testId="softwareUpdate-dbFlow-header" mb={spacingPx(useTheme()).xs}>
        {t('t3189')}
      </Heading5>
      <Div overflowY="auto" style={UNIT_LIST_STYLES.list}>
        <UnitRadioList
          testId="softwareUpdate-units-radioGroup"
          selected={selectedUnits[0]}
          onSelect={(unit) => setSelectedUnits([unit])}
          updateType={updateType}
        />
      </Div>
    </div>
  )
}

function ChoiceOfUnits({ onVersion }: { onVersion: (version: string) => void }) {
  const { t } = useTranslation()
  const theme = useTheme()
  const { xs, md } = spacingPx(theme)
  const { updateType, selectedUnits, onSelectedUnitsChanged } = useSoftwareUpdate()
  const { entries, isSingleNetwork } = useSiteEntries()
  return (
    // Where room is short the list gives way first, so that the warnings stay in view.
    <Div display="flex" flexDirection="column" minHeight={140}>
      <TiledUnits
        units={entries}
        title={t('t4522')}
        styles={UNIT_LIST_STYLES}
        content={(entry) => {
          const unit = isUnit(entry) ? entry : undefined
          const isUnfit = unit && !isUpdateForUnit(updateType, unit)
          const disabled = isSingleNetwork || isUnfit || !unit
          return (
            <Label display="flex" alignItems="center" width="100%" cursor={!disabled && 'pointer'}>
              <Span display="flex" ml={xs} mr={md}>
                <ControlledCheckbox
                  testId={`softwareUpdate-${getEntryAddress(entry)}-checkbox`}
                  aria-label={getEntryLabel(entry)}
                  checked={selectedUnits.some((selected) => isSameUnit(selected, unit))}
                  disabled={disabled}
                  onChange={({ target }) => unit && onSelectedUnitsChanged(unit, target.checked)}
                />
              </Span>
              {isUnfit ? (
                <div>
                  <b>{getEntryLabel(unit)}</b>
                  <Div fontSize={theme.typography.fontSizeSmall}>{t('t4350')}</Div>
                </div>
              ) : (
                <UnitVersionPanel
                  unit={entry}
                  updateType={updateType}
                  displayLatestVersion
                  showUpdateNotifications
                  handleCurrentUnitSoftwareVersion={onVersion}
                />
              )}
            </Label>
          )
        }}
      />
    </Div>
  )
}

function BackupBox() {
  const { t } = useTranslation()
  const { xs, md } = spacingPx(useTheme())
  const { backUpFiles, setBackUpFiles } = useSoftwareUpdate()
  return (
    <Div mt={xs}>
      <Tooltip
        testId="softwareUpdate-backupFile-tooltip"
        message={t('t3160')}
        // The bubble lies over the last unit's check box.
        styles={{ bubble: { pointerEvents: 'none' } }}
      >
        <Label display="flex" alignItems="center" minHeight={32} px={md} cursor="pointer">
          <ControlledCheckbox
            id="backup"
            testId="softwareUpdate-backupFile-checkbox"
            checked={backUpFiles}
            onChange={({ target }) => setBackUpFiles(target.checked)}
          />
          <Span testId="softwareUpdate-backupFile-label" ml={md}>
            {t('t3057')}
          </Span>
        </Label>
      </Tooltip>
    </Div>
  )
}

function MethodTiles() {
  const { t } = useTranslation()
  const { updateType, isDBUpdateFlow, filesFolder, selectedUnits, setFlow } = useSoftwareUpdate()
  const { xs, md } = spacingPx(useTheme())
  const isEd3 = updateType === UpdateType.ED3
  const hasNoUnit = selectedUnits.length === 0
  // The same read as the panels', so the tile is enabled exactly when they name the latest version.
  const { latestVersion } = useSoftwareVersions(updateType, undefined, undefined)
  const hasServer = Boolean(isEd3 ? filesFolder : latestVersion)

  return (
    <Div display="flex" justifyContent="center" my="auto">
      <SystemTile
        title={t('t3005')}
        icon={ICON.COMPUTER}
        m={`${xs} ${md}`}
        disabled={hasNoUnit}
        onClick={() => setFlow(isEd3 ? 'hm60-upload' : 'upload')}
      />
      {!isDBUpdateFlow && (
        <SystemTile
          title={t('t3006')}
          icon={ICON.GLOBE}
          m={`${xs} ${md}`}
          disabled={hasNoUnit || !hasServer}
          onClick={() => setFlow(isEd3 ? 'hm60-edf-download' : 'download')}
        />
      )}
    </Div>
  )
}

function Warning({ children }: PropsWithChildren) {
  const root = { flex: 'none', mt: spacingPx(useTheme()).xs, mb: 0 }
  return <Alert type="warning" message={children} styles={{ root }} />
}
