import type { ReactNode } from 'react'
import { type FieldValues, FormProvider } from 'react-hook-form'
import { useTranslation } from 'react-i18next'
import { Alert } from '@/design/foundation/feedback/Alert'
import { Card } from '@/design/foundation/layout/Card'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { bodyText } from '@/design/foundation/theme/bodyText'
import { UnsavedQuestion } from '@/runtime/routing/UnsavedQuestion'
import { type Editor, EditorContext } from './useEditor'

interface EditorFrameProps<Values extends FieldValues> {
  editor: Editor<Values>
  commandBar?: ReactNode
  alerts?: ReactNode
  footer: ReactNode
  children: ReactNode
}

/**
 * Only the fields scroll: alerts stay in sight, and the footer's button stays under the pointer
 * when error lines come and go. There is no form element, so Enter in a field submits nothing.
 */
export function EditorFrame<Values extends FieldValues>(props: EditorFrameProps<Values>) {
  const { editor, commandBar, alerts, footer, children } = props
  const { heldStep, dropHeldStep } = editor
  const { t } = useTranslation()
  return (
    <FormProvider {...editor.form}>
      <EditorContext value={editor.parts}>
        <Div display="flex" flexDirection="column" height="100%">
          {commandBar}
          <Div display="flex" flexDirection="column" flex="1 1 0" minHeight={0} p={['8px', '16px']}>
            <Div flex="none" maxHeight="40%" overflow="auto">
              {alerts}
            </Div>
            <Card styles={CARD_STYLES} footer={footer}>
              <Scroller elRef={editor.setScroller} testId="editor-scroller">
                <Div p={['8px', '16px']}>{children}</Div>
              </Scroller>
            </Card>
          </Div>
        </Div>
        {heldStep && (
          <UnsavedQuestion
            text={t('t3380')}
            goOnText={t('t812')}
            onStay={dropHeldStep}
            onGoOn={() => {
              dropHeldStep()
              heldStep.take()
            }}
          />
        )}
      </EditorContext>
    </FormProvider>
  )
}

/** Its owner forgets the message when it is closed, so that the same one can come again. */
export function ErrorAlert(props: { message?: string; onClose: () => void; testId: string }) {
  return props.message ? <Alert type="error" closable styles={ALERT_STYLES} {...props} /> : null
}

export const ALERT_STYLES = { root: { mb: '8px' } }

const CARD_STYLES = {
  // A phone held sideways may leave less, and its keyboard nothing. Without height for the fields, the
  // long lists would draw none of their rows, not even the one that is typed in.
  root: { display: 'flex', flexDirection: 'column', flex: '1 1 0', minHeight: 180 },
  content: { flex: '1 1 0', minHeight: 0, p: 0 },
  footer: { justifyContent: 'flex-end', p: '8px 16px' },
} as const

// The long lists keep their place themselves when a row above is measured.
const Scroller = styled(Div).attrs(({ theme }) => bodyText(theme))`
  height: 100%;
  overflow: hidden auto;
  overflow-anchor: none;
`
