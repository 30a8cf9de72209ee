/*
 * Gives the wizard's steps a common frame: an optional warning, the heading, then the step's
 * content. `StepContent` goes inside for content that should fill the height left over.
 */
import type { PropsWithChildren } from 'react'
import { useTranslation } from 'react-i18next'
import { Alert } from '@/design/foundation/feedback/Alert'
import { Div } from '@/design/foundation/styling/primitives'
import type { CopyTable } from '@/unit/copy-settings/copyTable'
import { LayoutFlowTitle } from '../window/LayoutFlowTitle'

export interface StepProps {
  table: CopyTable
}

/** The texts are message keys. */
export interface StepHeading {
  /**
   * `testId` and `glyph` are the exceptions: they are passed on untranslated.
   */
  testId: string
  warning?: string
  glyph?: string
  title: string
  subTitle: string
  helpText?: string
}

export function StepPage(props: PropsWithChildren<StepHeading>) {
  const { testId, warning, glyph, title, subTitle, helpText, children } = props
  const { t } = useTranslation()
  return (
    <Div testId={testId} display="flex" flexDirection="column" flex="1 0 auto">
      {warning && <Alert type="warning" testId="warning-Alert" message={t(warning)} />}
      <LayoutFlowTitle
        glyph={glyph}
        title={t(title)}
        subTitle={t(subTitle)}
        helpText={helpText && t(helpText)}
      />
      {children}
    </Div>
  )
}

/** The rest of the step's height. Where too little is left, as on a phone, the step scrolls. */
export function StepContent({ testId, children }: PropsWithChildren<{ testId?: string }>) {
  // The inner box is positioned absolutely, so long content cannot stretch the outer one, which
  // grows from 300px with the free space but never shrinks below that.
  return (
    <Div testId={testId} position="relative" flex="1 0 300px">
      <Div position="absolute" top={0} left={0} size="100%">
        {children}
      </Div>
    </Div>
  )
}
