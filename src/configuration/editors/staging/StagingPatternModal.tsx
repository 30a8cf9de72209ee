/*
 * Reads a staging pattern from the unit, lets the user edit its steps and their number, and writes
 * it back. Before each write the pattern is read again: changed compressors stop the save, and
 * steps that are not in the known set lead to a question first. Confirming adds those steps to the
 * set and runs the same save once more. The outer component owns the traffic with the unit, the
 * inner dialog owns the edits, which therefore survive a question or a failed save.
 */
import { useCallback, useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { DelayedSpinner } from '@/design/components/page-state/DelayedSpinner'
import { InputNumber } from '@/design/foundation/inputs/InputNumber'
import { type NumberValue, parseWholeNumber } from '@/design/foundation/inputs/numberRules'
import { Modal } from '@/design/foundation/modal/Modal'
import { Div, P } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { isDeepEqual } from '@/lib/equality'
import { useNotices } from '@/runtime/hooks/useNotices'
import { useLeaveGuard } from '@/runtime/routing/useLeaveGuard'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useReachedUnit } from '@/runtime/site/useReachedUnit'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import {
  addStagingSteps,
  decodeStagingPattern,
  encodeStagingSteps,
  getPatterns,
  normalizePatternReply,
  type StagingPattern,
  StagingPatternStepLimit,
  takeStagingSteps,
  toggleCompressor,
  toggleUnloader,
  writePatterns,
} from '@/unit/menus/stagingPattern'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { ConfirmDialog } from '../../rows/ConfirmDialog'
import { MARK_SIZE } from '../../rows/rowLayout'
import { useShowWriteFailure } from '../../rows/useSaveListItem'
import { EditorBusyOverlay } from '../EditorDialog'
import { StagingPatternTable, type Toggle } from './StagingPatternTable'

interface StagingPatternModalProps {
  item: ConfigurationItem
  unit: UnitRecord
  onClose: () => void
}

const FAILURE = { title: 't17', seconds: 3 }

/** Reads the pattern as it is now, and then shows it until the unit has taken the edited one. */
export function StagingPatternModal({ item, onClose, ...props }: StagingPatternModalProps) {
  const { t } = useTranslation()
  const { user } = useAuth()
  const { showError, showSuccess } = useNotices()
  const unit = useReachedUnit(props.unit)
  const url = getUnitUrl(useXmlUrl().url, unit)
  const showWriteFailure = useShowWriteFailure()
  const [pattern, setPattern] = useState<StagingPattern>()
  /** The steps that the dialog has begun with or sent, or may replace. Others are somebody else's. */
  const [known] = useState(() => new Set<string>())
  // Set while the user is being asked: the steps to send, and the foreign ones that they would
  // replace.
  const [asked, setAsked] = useState<{ steps: bigint[]; theirs: string }>()

  const read = useUserCommand(() => getPatterns(url, user, item.arg1), {
    failureNotice: false,
    onSuccess(reply) {
      // Taken from the raw reply, as in save, so that like is compared with like. The key is the
      // joined list: steps 3n and 7n give '3,7'.
      known.add(String(stepsOf(reply)))
      setPattern(normalizePatternReply(reply))
    },
    // Without a pattern there is nothing to edit, so the modal closes and leaves only the notice.
    onFailure() {
      showError('t3788', FAILURE)
      onClose()
    },
  })
  // An effect event need not be listed as a dependency, so the effect reads on mount and not again
  // on later renders.
  const readOnce = useEffectEvent(read.run)
  useEffect(() => void readOnce(), [])

  const save = useUserCommand(
    async (steps: bigint[]) => {
      // Read immediately before the write, to keep the time short in which another change could go
      // unnoticed.
      const held = await getPatterns(url, user, item.arg1)
      // The bits of a step would then switch other compressors than those shown.
      if (!isDeepEqual(held.comp, pattern?.comp)) return 'outdated'
      const theirs = String(stepsOf(held))
      // Nothing has been written at this point; the foreign steps travel back as the outcome and
      // raise the question.
      if (!known.has(theirs)) return { theirs }
      // Noted before the write: if that fails although the unit took the steps, the next try
      // recognizes them as its own and does not ask.
      known.add(String(steps))
      // The length of the list is sent as the number of steps, so the list has to be encoded for
      // exactly the count shown.
      await writePatterns(user, url, item.arg1, steps.length, steps)
      return 'saved'
    },
    {
      failureNotice: false,
      onSuccess(outcome, steps) {
        // The dialog stays open, but saving again gives the same result as long as the compressors
        // differ from those first read.
        if (outcome === 'outdated') return showError('t3789', FAILURE)
        if (outcome !== 'saved') return setAsked({ ...outcome, steps })
        showSuccess('t3790', { title: 't3123' })
        onClose()
      },
      // The modal is not closed here, so the edited steps are still there for another try.
      onFailure: (error) => showWriteFailure(error, item, unit),
    },
  )

  // The answer may be a question.
  useLeaveGuard(save.isRunning && 'hold')

  function replace() {
    setAsked(undefined)
    // The value from this render is still at hand, although the state was cleared one line above
    // to close the question.
    if (!asked) return
    // Only these steps are allowed to be replaced. If the pattern changes yet again before the new
    // reading, the user is asked again.
    known.add(asked.theirs)
    void save.run(asked.steps)
  }

  // The dialog takes its starting state from the pattern when it mounts, so it must not be
  // rendered before the read has succeeded.
  if (pattern) {
    return (
      <>
        <PatternDialog
          {...{ pattern, onClose }}
          isSaving={save.isRunning}
          onSave={(steps) => void save.run(steps)}
        />
        <ConfirmDialog
          isOpen={asked !== undefined}
          testId="staging-pattern-replace"
          onConfirm={replace}
          onClose={() => setAsked(undefined)}
        >
          {t('t5295', { name: item.name?.trim() })}
        </ConfirmDialog>
      </>
    )
  }
  return (
    <Div position="relative" size={MARK_SIZE}>
      <DelayedSpinner />
    </Div>
  )
}

/**
 * Decodes and encodes again, to bring a pattern into the same form as the edited steps that are
 * sent.
 */
function stepsOf(pattern: StagingPattern) {
  return encodeStagingSteps(decodeStagingPattern(pattern), pattern.t_step)
}

interface PatternDialogProps {
  pattern: StagingPattern
  isSaving: boolean
  onSave: (patterns: bigint[]) => void
  onClose: () => void
}

const { MIN_STEP, MAX_STEP } = StagingPatternStepLimit

function PatternDialog({ pattern, isSaving, onSave, onClose }: PatternDialogProps) {
  const { t } = useTranslation()
  const [typed, setTyped] = useState<NumberValue>(pattern.t_step)
  // May be longer than the count: on the way from 12 to 15 the field says 1, which must lose nothing.
  const [steps, setSteps] = useState(() => decodeStagingPattern(pattern))
  // Looks at wholeness only. While it fails, Save is disabled, but the table goes on with a
  // clamped count.
  const isCount = toWholeNumber(typed) !== undefined
  const count = toStepCount(typed)

  function changeCount(value: NumberValue) {
    setTyped(value)
    // Works on the full held list; cutting it to the count is left to the places that show or
    // toggle it.
    setSteps((held) => addStagingSteps(pattern, toStepCount(value), held))
  }

  const toggle = useCallback<Toggle>(
    (step, compressor, unloader) =>
      setSteps((held) => {
        // A click works on the visible steps alone, so it drops any held beyond the count: with 12
        // held and a count of 10, steps 11 and 12 are lost.
        const shown = takeStagingSteps(count, held)
        return unloader === undefined
          ? toggleCompressor(step, compressor, shown)
          : toggleUnloader(step, compressor, unloader, shown)
      }),
    [count],
  )

  const size = { width: widthFor(pattern.comp.length), maxWidth: '100%', height: 700 }
  return (
    <Modal
      isOpen
      onClose={isSaving ? undefined : onClose}
      testId="staging-pattern-modal"
      shouldCloseOnOverlayClick={false}
      fillsPhone
      style={{ content: size }}
      styles={{ contentContainer: CONTENT }}
      header={
        <Modal.Header
          title={t('t3791')}
          showCloseButton={false}
          styles={{ root: { justifyContent: 'center' } }}
        />
      }
      actionButtons={[
        { variant: 'secondary', children: t('t45'), disabled: isSaving, onClick: onClose },
        {
          variant: 'primary',
          children: t('t44'),
          disabled: isSaving || !isCount,
          keepsFocus: true,
          onClick: () => onSave(encodeStagingSteps(steps, count)),
        },
      ]}
    >
      <CountLine>
        <InputNumber
          autoFocus
          label={t('t806')}
          inputMode="numeric"
          min={MIN_STEP}
          max={MAX_STEP}
          isStrict
          isInteger
          // What to enter stands beside it.
          error={typed && !isCount ? {} : undefined}
          value={typed}
          onChange={changeCount}
        />
        <P m={0}>{t('t3792')}</P>
      </CountLine>
      <StagingPatternTable
        compressors={pattern.comp}
        steps={takeStagingSteps(count, steps)}
        onToggle={toggle}
      />
      {isSaving && <EditorBusyOverlay />}
    </Modal>
  )
}

const CONTENT = {
  position: 'relative',
  padding: 0,
  display: 'flex',
  flexDirection: 'column',
} as const

function toWholeNumber(typed: NumberValue) {
  return parseWholeNumber(String(typed ?? ''))
}

function toStepCount(typed: NumberValue): number {
  // Text without a whole number counts as 0 and is then raised to the minimum; anything too large
  // becomes the maximum.
  return Math.min(Math.max(toWholeNumber(typed) ?? 0, MIN_STEP), MAX_STEP)
}

function widthFor(compressors: number): number {
  // Up to 5 compressors get 750 pixels, 6 get 300 + 600 = 900, and from 9 on the width stays at
  // 1200.
  return compressors <= 5 ? 750 : Math.min(300 + 100 * compressors, 1200)
}

const CountLine = styled('div')`
  display: grid;
  flex: none;
  grid-template-columns: max(15%, 88px) minmax(0, 1fr);
  align-items: center;
  gap: ${({ theme }) => theme.spacing.md}px;
  padding: ${({ theme }) => theme.spacing.sm}px ${({ theme }) => theme.spacing.md}px;
`
