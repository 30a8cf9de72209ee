import { type ReactNode, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Div } from '@/design/foundation/styling/primitives'
import { Heading5 } from '@/design/foundation/text/Headings'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { ActionDialog } from '@/runtime/modals/ActionDialog'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { UnitCheckList } from '@/runtime/site/UnitCheckList'
import { useUnit } from '@/runtime/site/UnitProvider'
import type { UnitRecord } from '@/unit/site/unitRecord'

interface ReportDialogProps extends ModalProps {
  glyph: string
  title: string
  testId: string
  isRunning: boolean
  /** Something among the children has yet to be chosen. */
  isIncomplete?: boolean
  /** Gets the units in the order in which they were ticked. */
  onDownload: (units: UnitRecord[]) => void
  children?: ReactNode
}

/** Lets the user choose the units of a report. Closed during a run, it lets that run finish. */
export function ReportDialog(props: ReportDialogProps) {
  const { isRunning, isIncomplete, onDownload, children, ...frame } = props
  const { t } = useTranslation()
  const { units } = useUnit()
  const [addresses, setAddresses] = useState<string[]>([])
  const chosen = addresses.flatMap((address) => units.filter((unit) => unit.unit_addr === address))

  return (
    <ActionDialog
      {...frame}
      width={440}
      isBusy={false}
      buttons={[
        { variant: 'tertiary', children: t('t45'), onClick: props.onClose },
        {
          variant: 'primary',
          children: t('t2269'),
          isWorking: isRunning,
          disabled: isRunning || isIncomplete || chosen.length === 0,
          onClick: () => onDownload(chosen),
        },
      ]}
    >
      <ReportSection title={t('t3806')}>
        <UnitCheckList testId="report" ticked={addresses} onChange={setAddresses} />
      </ReportSection>
      {children}
    </ActionDialog>
  )
}

export function ReportSection({ title, children }: { title: string; children: ReactNode }) {
  const { xxs, sm } = spacingPx(useTheme())
  const titleId = useId()
  return (
    <Div role="group" aria-labelledby={titleId} mb={sm}>
      <Heading5 id={titleId} m={0} px={sm} py={xxs}>
        {title}
      </Heading5>
      {children}
    </Div>
  )
}
