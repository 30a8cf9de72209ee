import { useCallback, useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { DelayedSpinner } from '@/design/components/page-state/DelayedSpinner'
import { InputNumber } from '@/design/foundation/inputs/InputNumber'
import { leadingNumber, type NumberValue } from '@/design/foundation/inputs/numberRules'
import { Modal } from '@/design/foundation/modal/Modal'
import { Div, P } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { useNotices } from '@/runtime/hooks/useNotices'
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
import { MARK_SIZE } from '../../rows/rowLayout'
import { StagingPatternTable, type Toggle } from './StagingPatternTable'

interface StagingPatternModalProps {
  item: ConfigurationItem
  unit: UnitRecord
  onClose: () => void
}

const FAILURE = { title: 't17', seconds: 3 }

/** Reads the pattern as it is now, and then shows it. The outcome of a save comes as a notice. */
export function StagingPatternModal({ item, onClose, ...props }: StagingPatternModalProps) {
  const { user } = useAuth()
  const { showError, showSuccess } = useNotices()
  const url = getUnitUrl(useXmlUrl().url, useReachedUnit(props.unit))
  const [pattern, setPattern] = useState<StagingPattern>()

  const read = useUserCommand(() => getPatterns(url, user, item.arg1), {
    failureNotice: false,
    onSuccess: (reply) => setPattern(normalizePatternReply(reply)),
    onFailure() {
      showError('t3788', FAILURE)
      onClose()
    },
  })
  const readOnce = useEffectEvent(read.run)
  useEffect(() => void readOnce(), [])

  const write = useUserCommand(
    (patterns: bigint[]) => writePatterns(user, url, item.arg1, patterns.length, patterns),
    {
      failureNotice: false,
      onSuccess: () => showSuccess('t3790', { title: 't3123' }),
      onFailure: () => showError('t3789', FAILURE),
    },
  )

  function save(patterns: bigint[]) {
    void write.run(patterns)
    onClose()
  }

  if (pattern) return <PatternDialog {...{ pattern, onClose }} onSave={save} />
  return (
    <Div position="relative" size={MARK_SIZE}>
      <DelayedSpinner />
    </Div>
  )
}

interface PatternDialogProps {
  pattern: StagingPattern
  onSave: (patterns: bigint[]) => void
  onClose: () => void
}

const { MIN_STEP, MAX_STEP } = StagingPatternStepLimit

function PatternDialog({ pattern, onSave, onClose }: PatternDialogProps) {
  const { t } = useTranslation()
  const [typed, setTyped] = useState<NumberValue>(pattern.t_step)
  // May be longer than the count: on the way from 12 to 15 the field says 1, which must lose nothing.
  const [steps, setSteps] = useState(() => decodeStagingPattern(pattern))
  const count = toStepCount(typed)

  function changeCount(value: NumberValue) {
    setTyped(value)
    setSteps((held) => addStagingSteps(pattern, toStepCount(value), held))
  }

  const toggle = useCallback<Toggle>(
    (step, compressor, unloader) =>
      setSteps((held) => {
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
      onClose={onClose}
      testId="staging-pattern-modal"
      shouldCloseOnOverlayClick={false}
      fillsPhone
      style={{ content: size }}
      styles={{ contentContainer: { padding: 0, display: 'flex', flexDirection: 'column' } }}
      header={
        <Modal.Header
          title={t('t3791')}
          showCloseButton={false}
          styles={{ root: { justifyContent: 'center' } }}
        />
      }
      actionButtons={[
        { variant: 'secondary', children: t('t45'), onClick: onClose },
        {
          variant: 'primary',
          children: t('t44'),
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
          precision={0}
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
    </Modal>
  )
}

function toStepCount(typed: NumberValue): number {
  return Math.min(Math.max(Math.round(leadingNumber(typed) ?? 0), MIN_STEP), MAX_STEP)
}

function widthFor(compressors: number): number {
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
