import {
  type FocusEvent,
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useRef,
  useState,
} from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { Tooltip } from '@/design/foundation/feedback/Tooltip'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { useNotices } from '@/runtime/hooks/useNotices'
import { ConfirmDialog } from './ConfirmDialog'
import { StatusMark } from './ListEditInputAddOn'
import { ControlLine, MARK_SIZE, markColor } from './rowLayout'
import { useKeepRow } from './useKeepRow'
import { FIELD_MARK_MS, useWriteStatus } from './useWriteStatus'
import { ConfigurationValueBox } from './ValueBox'

/** What a typed text comes to: a write, a refusal with its reason, or nothing to do. */
export type Verdict =
  { write: () => Promise<unknown> } | { refusal: string; seconds?: number } | undefined

/** To be spread onto the input. */
interface InputProps {
  id: string
  elRef: RefObject<HTMLInputElement | null>
  value: string
  readOnly: boolean
  error: boolean
  borderColor?: string
  onBlur: (event: FocusEvent<HTMLInputElement>) => void
}

interface InlineEditorProps {
  htmlId: string
  /** Shown while the row is not being edited. */
  display?: string
  /** What the input starts from. */
  stored: string
  /** Only asked about a text that the user has changed. */
  judge: (text: string) => Verdict
  renderInput: (input: InputProps, setText: (text: string) => void, isTouched: boolean) => ReactNode
  /** The limits of what may be typed. */
  hint?: ReactNode
  /** With one, every save is confirmed first. */
  getWarning?: () => string | undefined
  staysOpenAfterFailure?: boolean
}

/** How a text, a number or a time is entered, saved and left. */
export function InlineEditor(props: InlineEditorProps) {
  const [isOpen, setOpen] = useState(false)
  const box = useRef<HTMLButtonElement>(null)
  // The box gets it from the input, and must not start another edit by that.
  const isTakingFocusBack = useRef(false)
  useEffect(() => {
    if (isOpen || !isTakingFocusBack.current) return
    box.current?.focus({ preventScroll: true })
    isTakingFocusBack.current = false
  }, [isOpen])

  function close(hadFocus: boolean) {
    isTakingFocusBack.current = hadFocus
    setOpen(false)
  }
  if (isOpen) return <OpenField {...props} onClose={close} />

  const open = () => setOpen(true)
  return (
    <ControlLine>
      <ConfigurationValueBox
        id={props.htmlId}
        elRef={box}
        value={props.display}
        onClick={open}
        onFocus={() => isTakingFocusBack.current || open()}
      />
    </ControlLine>
  )
}

/** Its own copy of the stored text, so that no poll changes what is being edited. */
interface Edit {
  initial: string
  typed?: string
  isRefused?: boolean
  isAsking?: boolean
}

function OpenField(props: InlineEditorProps & { onClose: (hadFocus: boolean) => void }) {
  const { htmlId, stored, judge, getWarning } = props
  const { t } = useTranslation()
  const theme = useTheme()
  const { showError } = useNotices()
  const [edit, setEdit] = useState<Edit>({ initial: stored })
  const input = useRef<HTMLInputElement>(null)
  const hasFocus = () => document.activeElement === input.current
  useKeepRow(true)

  const { status, run } = useWriteStatus(FIELD_MARK_MS, (outcome) => {
    const staysOpen = outcome === 'failed' && props.staysOpenAfterFailure && hasFocus()
    if (staysOpen) setEdit({ initial: stored })
    else close()
  })
  const isLocked = status !== 'idle'
  const text = edit.typed ?? edit.initial
  const isChanged = !isLocked && text !== edit.initial

  const wantsFocus = !edit.isAsking
  useEffect(() => {
    if (wantsFocus) input.current?.focus()
  }, [wantsFocus])

  // An emptied field is only saved by Enter.
  const hasUnsavedText = isChanged && text !== ''
  const ask = () => setEdit({ ...edit, isAsking: true })
  const close = () => props.onClose(hasFocus() || Boolean(edit.isAsking))
  const leave = () => (hasUnsavedText ? ask() : close())
  const isInterrupted = useInterruption(input, leave)

  /** Tells whether the user is done with the field. */
  const commit = (): boolean => {
    const verdict = isChanged ? judge(text) : undefined
    if (!verdict) {
      close()
      return true
    }
    if ('refusal' in verdict) {
      showError(verdict.refusal, { title: 't85', seconds: verdict.seconds ?? 3 })
      setEdit({ ...edit, isAsking: false, isRefused: true })
      return false
    }
    if (!edit.isAsking && getWarning?.()) {
      ask()
      return false
    }
    setEdit({ ...edit, isAsking: false })
    void run(verdict.write)
    return true
  }

  const handleKeyDown = (event: KeyboardEvent) => {
    if (event.key === 'Tab' && hasUnsavedText && !commit()) event.preventDefault()
    if (event.key !== 'Escape') return
    // A dialog around the row stays open.
    event.stopPropagation()
    if (!isLocked) leave()
  }

  const onBlur = () => {
    // The input still has the focus when it is the window that was left.
    if (!isLocked && !edit.isAsking && !hasFocus() && !isInterrupted()) leave()
  }

  return (
    <>
      <ControlLine
        as="form"
        testId={`form-${htmlId.toLowerCase()}`}
        noValidate
        onKeyDown={handleKeyDown}
        onSubmit={(event) => {
          event.preventDefault()
          event.stopPropagation()
          if (!isLocked && !edit.isAsking) commit()
        }}
      >
        {props.hint && !isLocked && <Hint>{props.hint}</Hint>}
        {props.renderInput(
          {
            id: htmlId,
            elRef: input,
            value: text,
            // Not `disabled`, by which the keyboard would lose its place.
            readOnly: isLocked,
            error: Boolean(edit.isRefused) || status === 'failed',
            borderColor: markColor(status, theme),
            onBlur,
          },
          (typed) => !isLocked && setEdit({ initial: edit.initial, typed }),
          edit.typed !== undefined,
        )}
        {isChanged && <UndoButton onUndo={close} />}
        <StatusMark status={status} />
      </ControlLine>
      {edit.isAsking && (
        <ConfirmDialog
          isOpen
          confirmsOnEnter
          testId="configuration-save-changes"
          onConfirm={commit}
          onClose={close}
        >
          {[t('t965'), getWarning?.()].join(' ').trim()}
        </ConfirmDialog>
      )}
    </>
  )
}

/**
 * A page that locks its rows takes the focus from the field, which the user has not left by that. It
 * comes back with the end of the lock, unless the user has gone on to something else.
 */
function useInterruption(input: RefObject<HTMLInputElement | null>, leave: () => void) {
  const isSo = useRef(false)
  const isShutOff = () => Boolean(input.current?.closest('[inert]'))
  useEffect(() => {
    if (!isSo.current || isShutOff()) return
    isSo.current = false
    if (document.activeElement === document.body) input.current?.focus()
    else leave()
  })

  return () => {
    isSo.current = isShutOff()
    return isSo.current
  }
}

/** For what stands beside the input: pressing it is not leaving the field. */
function keepFocus(event: { preventDefault: () => void }) {
  event.preventDefault()
}

function UndoButton({ onUndo }: { onUndo: () => void }) {
  const { t } = useTranslation()
  return (
    <Button
      aria-label={t('t964')}
      title={t('t964')}
      iconProps={{ glyph: ICON.UNDO, size: 20 }}
      // Tab saves; the keyboard undoes with Escape.
      tabIndex={-1}
      width={MARK_SIZE}
      height={MARK_SIZE}
      p={0}
      onMouseDown={keepFocus}
      onClick={onUndo}
    />
  )
}

function Hint({ children }: { children: ReactNode }) {
  const { palette, spacing } = useTheme()
  return (
    <Div
      position="absolute"
      right={`calc(100% + ${spacing.xxs}px)`}
      lineHeight={0}
      color={palette.text.secondary}
      onMouseDown={keepFocus}
    >
      <Tooltip message={children} placement="left" testId="limits">
        <Icon glyph={ICON.INFO_CIRCLE} size={20} />
      </Tooltip>
    </Div>
  )
}
