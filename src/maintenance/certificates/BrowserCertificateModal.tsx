import { type PropsWithChildren, useMemo, useState } from 'react'
import { Button } from '@/design/foundation/buttons/Button'
import { CommandBar } from '@/design/foundation/buttons/CommandBar'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Modal } from '@/design/foundation/modal/Modal'
import { Div } from '@/design/foundation/styling/primitives'
import { Tab } from '@/design/foundation/tabs/Tab'
import { Tabs } from '@/design/foundation/tabs/Tabs'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { BUTTON_SPINNER } from '@/runtime/modals/ActionDialog'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { UnitLine } from '@/runtime/page/UnitLine'
import { useUnit } from '@/runtime/site/UnitProvider'
import {
  BrowserCertificateTabsContext,
  type BrowserCertificateTabs as TabsState,
  useBrowserCertificateTabs,
} from './browserCertificateTabs'
import { CertificateGenerateForm } from './CertificateGenerateForm'
import { CertificateUploadForm } from './CertificateUploadForm'
import { CurrentCertificateInfo } from './CurrentCertificateInfo'

const TABS = [
  { title: 'Info', testId: 'tab-info', Content: CurrentCertificateInfo },
  { title: 'Generate', testId: 'tab-generate', Content: CertificateGenerateForm },
  { title: 'Upload', testId: 'tab-upload', Content: CertificateUploadForm },
]

/** The certificate that the login unit presents to browsers. */
export function BrowserCertificateModal({ isOpen, onClose }: ModalProps) {
  const [loginUnit] = useUnit().units
  return (
    <BrowserCertificateTabsProvider>
      <Modal
        {...{ isOpen, onClose }}
        testId="security-browser-certificate-modal"
        animationTiming={250}
        fillsPhone
        shouldCloseOnOverlayClick={false}
        // Wide enough for the 64 characters of a certificate's line.
        style={{ content: { width: 560, maxWidth: '100%' } }}
        styles={{
          contentContainer: { display: 'flex', flexDirection: 'column', height: 500, padding: 0 },
        }}
        header={
          <Modal.Header
            testId="security-browser-certificate-modal-header"
            title="Browser certificate"
            icon={{ glyph: ICON.KEY, size: 32 }}
          />
        }
        actions={<ActionButton />}
      >
        <UnitLine unit={loginUnit} />
        <BrowserCertificateTabs />
        <BrowserCertificateTabContent />
      </Modal>
    </BrowserCertificateTabsProvider>
  )
}

function BrowserCertificateTabsProvider({ children }: PropsWithChildren) {
  const [activeTab, setActiveTab] = useState(0)
  const [buttonPropsByTab, setButtons] = useState<TabsState['buttonPropsByTab']>({})
  const state = useMemo<TabsState>(
    () => ({
      activeTab,
      setActiveTab,
      buttonPropsByTab,
      setButtonProps: (props) => setButtons({ [activeTab]: props }),
    }),
    [activeTab, buttonPropsByTab],
  )
  return <BrowserCertificateTabsContext value={state}>{children}</BrowserCertificateTabsContext>
}

function BrowserCertificateTabs() {
  const { activeTab, setActiveTab } = useBrowserCertificateTabs()
  const tabs = (
    <Tabs testId="browserCertificateCommandBar-tabs" value={activeTab} onChange={setActiveTab}>
      {TABS.map(({ title, testId }) => (
        <Tab key={title} tab={title} props={{ a: { testId } }} />
      ))}
    </Tabs>
  )
  return (
    <CommandBar
      testId="browserCertificateTabs-commandBar"
      styles={{
        root: { flex: 'none', height: 'auto', boxShadow: 'none', zIndex: 0 },
        leftSide: { width: '100%' },
      }}
      items={[{ onRender: () => tabs }]}
    />
  )
}

function BrowserCertificateTabContent() {
  const { md } = spacingPx(useTheme())
  const tab = TABS[useBrowserCertificateTabs().activeTab]
  return (
    <Div
      role="tabpanel"
      aria-label={tab?.title}
      display="flex"
      flexDirection="column"
      flex="1 1 0"
      padding={`${md} ${md} 0`}
      overflowY="auto"
    >
      {tab && <tab.Content />}
    </Div>
  )
}

function ActionButton() {
  const { activeTab, buttonPropsByTab } = useBrowserCertificateTabs()
  const props = buttonPropsByTab[activeTab]
  if (!props) return null
  return (
    <Button
      testId="settings-modal-button"
      block
      keepsFocus
      height={44}
      py={0}
      frontComponent={props.disabled && BUTTON_SPINNER}
      {...props}
    />
  )
}
