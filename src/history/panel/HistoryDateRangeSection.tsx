import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { styled } from '@/design/foundation/styling/styled'
import type { HistoryDateRange } from '@/unit/history/samples'
import { DateTimeInput } from './DateTimeInput'
import { PanelToggleButton } from './PanelToggleButton'
import { FoldButton, ROW_TEXT } from './panelParts'

interface HistoryDateRangeSectionProps {
  dateRange: HistoryDateRange
  setDateRange: (dateRange: HistoryDateRange) => void
  isHistoryImport: boolean
  /** Whether a time cannot be read, or the end was typed into the future. */
  onTimeFault: (hasFault: boolean) => void
}

const FIELDS = [
  { name: 'startDate', label: 't46', timeLabel: 't4409' },
  { name: 'endDate', label: 't47', timeLabel: 't4410' },
] as const

export function HistoryDateRangeSection(props: HistoryDateRangeSectionProps) {
  const { dateRange, setDateRange, isHistoryImport, onTimeFault } = props
  const { t } = useTranslation()
  const [isOpen, setOpen] = useState(true)
  const [isValid, setValid] = useState({ startDate: true, endDate: true })
  // Only a typed time is held against the clock: the way to today may lead through the future.
  const [isEndTypedAhead, setEndTypedAhead] = useState(false)
  const isFutureTime = isEndTypedAhead && dateRange.endDate > new Date()

  const hasFault = !isValid.startDate || !isValid.endDate || isFutureTime
  useEffect(() => onTimeFault(hasFault), [hasFault, onTimeFault])

  return (
    <Section>
      <Header>
        <FoldButton type="button" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
          <Icon glyph={ICON.CHEVRON_DOWN} size={16} rotate={isOpen ? 0 : -90} />
          <Icon glyph={ICON.CALENDAR} size={20} />
          <span style={ROW_TEXT}>{t('t436')}</span>
        </FoldButton>
        <PanelToggleButton />
      </Header>
      <Fields hidden={!isOpen}>
        {FIELDS.map(({ name, label, timeLabel }, index) => (
          <div key={name}>
            <Label data-testid={`historyTimeRange-${index}-${name}-label`}>{t(label)}</Label>
            <DateTimeInput
              name={name}
              label={t(label)}
              timeLabel={t(timeLabel)}
              value={dateRange[name]}
              disabled={isHistoryImport}
              onChange={(date) => setDateRange({ ...dateRange, [name]: date })}
              onTimeTyped={(date) => {
                setValid({ ...isValid, [name]: date !== undefined })
                if (date && name === 'endDate') setEndTypedAhead(date > new Date())
              }}
            />
          </div>
        ))}
      </Fields>
    </Section>
  )
}

const Section = styled('section')`
  flex: none;
  border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
`

const Header = styled('div')`
  display: flex;
  height: 44px;
`

const Fields = styled('div')`
  padding: 0 ${({ theme }) => theme.spacing.xs}px ${({ theme }) => theme.spacing.sm}px;
`

const Label = styled('div')`
  margin: 6px 0 2px;
  color: ${({ theme }) => theme.palette.text.secondary};
  font-size: 12px;
`
