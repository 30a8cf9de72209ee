import { useVirtualizer } from '@tanstack/react-virtual'
import type { TFunction } from 'i18next'
import { memo, useMemo, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { innerFocusRing } from '@/design/foundation/keyboard/focusRing'
import { styled } from '@/design/foundation/styling/styled'
import { titleCutParts } from '@/design/foundation/text/titleCutText'
import type {
  Compressor,
  StagingPatternColumn,
  StagingPatternRow,
} from '@/unit/menus/stagingPattern'
import { CompressorPicture, PICTURE_HEIGHT } from './CompressorPicture'

/** By position. Without an unloader it is the compressor that is switched. */
export type Toggle = (step: number, compressor: number, unloader?: number) => void

interface StagingPatternTableProps {
  compressors: readonly Compressor[]
  steps: readonly StagingPatternRow[]
  onToggle: Toggle
}

const HEAD_HEIGHT = 48
/** The room for a finger; the lamp in it is smaller. */
const UNLOADER_SIZE = 24
const ROW_PADDING = 6

/** A row for each step, a column for each compressor. Only the rows in view are drawn. */
export function StagingPatternTable({ compressors, steps, onToggle }: StagingPatternTableProps) {
  const { t } = useTranslation()
  const scroller = useRef<HTMLDivElement>(null)
  const labels = useMemo(() => labelsOf(compressors, t), [compressors, t])
  const stacks = compressors.map(({ numOfUnloader }) => numOfUnloader * UNLOADER_SIZE)
  const height = Math.max(PICTURE_HEIGHT, ...stacks) + 2 * ROW_PADDING + 1
  const virtualizer = useVirtualizer({
    count: steps.length,
    overscan: 2,
    paddingStart: HEAD_HEIGHT,
    getScrollElement: () => scroller.current,
    estimateSize: () => height,
  })

  return (
    <Scroller ref={scroller}>
      <Table
        role="table"
        aria-label={labels.title}
        aria-rowcount={steps.length + 1}
        $columns={compressors.length}
        style={{ height: virtualizer.getTotalSize() }}
      >
        <Head role="row" aria-rowindex={1}>
          <StepCell role="columnheader" onMouseOver={titleCutParts}>
            <b>{t('t4261')}</b>
            <small>{t('t394')}</small>
          </StepCell>
          {compressors.map(({ capacity }, at) => (
            <Heading key={at} role="columnheader">
              <b>{labels.compressors[at]}</b>
              <small>{capacity}</small>
            </Heading>
          ))}
        </Head>
        {virtualizer.getVirtualItems().map(({ index, start }) => (
          <StepRow
            key={index}
            row={steps[index] as StagingPatternRow}
            {...{ index, height, labels, onToggle }}
            top={start}
          />
        ))}
      </Table>
    </Scroller>
  )
}

interface StepRowProps {
  row: StagingPatternRow
  index: number
  top: number
  height: number
  labels: ReturnType<typeof labelsOf>
  onToggle: Toggle
}

const StepRow = memo(function StepRow({ row, index, top, height, ...shared }: StepRowProps) {
  return (
    <Row role="row" aria-rowindex={index + 2} style={{ top, height }}>
      <StepCell role="rowheader">
        <b>{row.textCount}</b>
        {row.columns.length > 0 && <span data-testid="step-capacity">{row.capacity}</span>}
      </StepCell>
      {row.columns.map((column, at) => (
        <CompressorButtons key={at} step={index} {...{ column, at, ...shared }} />
      ))}
    </Row>
  )
})

interface CompressorButtonsProps extends Pick<StepRowProps, 'labels' | 'onToggle'> {
  column: StagingPatternColumn
  step: number
  at: number
}

const CompressorButtons = memo(function CompressorButtons(props: CompressorButtonsProps) {
  const { column, step, at, labels, onToggle } = props
  // The first step is the group at rest.
  const disabled = step === 0
  return (
    <CompressorCell role="cell">
      <button
        type="button"
        aria-label={labels.compressors[at]}
        aria-pressed={column.compressorStatus}
        disabled={disabled}
        onClick={() => onToggle(step, at)}
      >
        <CompressorPicture isRunning={column.compressorStatus} />
      </button>
      <div>
        {column.unloaderStatuses.map((isOn, unloader) => (
          <button
            key={unloader}
            type="button"
            title={labels.title}
            aria-label={labels.unloaders[at]?.[unloader]}
            aria-pressed={isOn}
            disabled={disabled}
            onClick={() => onToggle(step, at, unloader)}
          >
            <span>{unloader + 1}</span>
          </button>
        ))}
      </div>
    </CompressorCell>
  )
})

/** The same in every step, and so translated once, not for each of some hundred buttons. */
function labelsOf(compressors: readonly Compressor[], t: TFunction) {
  return {
    title: t('t3791'),
    compressors: compressors.map((_, at) => t('t4262', { number: at + 1 })),
    unloaders: compressors.map(({ numOfUnloader: length }, at) =>
      Array.from({ length }, (_, place) => t('t4263', { compressor: at + 1, number: place + 1 })),
    ),
  }
}

const Scroller = styled('div')`
  flex: 1 1 0;
  min-height: 0;
  overflow: auto;
  border-block: 1px solid ${({ theme }) => theme.palette.divider};
  /* A button that gets the focus must not lie under the head. */
  scroll-padding-top: ${HEAD_HEIGHT}px;
`

const Table = styled('div')<{ $columns: number }>`
  --step: 140px;
  --compressor: 100px;
  position: relative;
  min-width: calc(var(--step) + ${({ $columns }) => $columns} * var(--compressor));

  @media (max-width: ${({ theme }) => theme.breakpoints[0]}) {
    --step: 80px;
  }

  > div {
    display: grid;
    grid-template-columns: var(--step) repeat(${({ $columns }) => $columns}, minmax(0, 160px));
    box-sizing: border-box;
    width: 100%;
    border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
  }
  small {
    font-size: inherit;
    color: ${({ theme }) => theme.palette.text.secondary};
  }
`

const Head = styled('div')`
  position: sticky;
  top: 0;
  z-index: 2;
  height: ${HEAD_HEIGHT}px;
  background: ${({ theme }) => theme.palette.common.bg};
  font-size: ${({ theme }) => theme.typography.fontSizeSmall};
`

const Heading = styled('div')`
  display: grid;
  align-content: center;
  padding-right: ${UNLOADER_SIZE / 2}px;
  text-align: center;
  white-space: nowrap;
  justify-content: center;
`

const Row = styled('div')`
  position: absolute;
  /* A click lays out and paints its own row alone. */
  contain: strict;
  background: ${({ theme }) => theme.palette.common.white};
`

const StepCell = styled('div')`
  position: sticky;
  left: 0;
  z-index: 1;
  display: flex;
  flex-wrap: wrap;
  align-content: center;
  justify-content: space-between;
  padding: 0 ${({ theme }) => theme.spacing.md}px;
  border-right: 1px solid ${({ theme }) => theme.palette.divider};
  background: inherit;
  font-variant-numeric: tabular-nums;

  > * {
    max-width: 100%;
    overflow: hidden;
    white-space: nowrap;
    text-overflow: ellipsis;
  }

  @media (max-width: ${({ theme }) => theme.breakpoints[0]}) {
    flex-flow: column;
    justify-content: center;
    padding-right: 0;
  }
`

const CompressorCell = styled('div')`
  display: flex;
  align-items: flex-end;
  justify-content: center;
  padding: ${ROW_PADDING}px 0;

  button {
    display: grid;
    place-items: center;
    padding: 0;
    border: none;
    border-radius: ${({ theme }) => theme.shape.borderRadius}px;
    background: none;
    font: inherit;
    ${innerFocusRing}
  }
  button:enabled {
    cursor: pointer;
  }
  button:enabled:hover {
    background: ${({ theme }) => theme.palette.action.hover};
  }
  button:disabled {
    opacity: ${({ theme }) => theme.palette.action.disabledOpacity};
  }

  /* The unloaders, the last on top. */
  > div {
    display: flex;
    flex-direction: column-reverse;
    width: ${UNLOADER_SIZE}px;
  }
  > div > button {
    height: ${UNLOADER_SIZE}px;
  }
  span {
    width: 20px;
    border-radius: 50%;
    background: ${({ theme }) => theme.palette.action.disabled};
    color: ${({ theme }) => theme.palette.text.primary};
    font-size: 11px;
    line-height: 20px;
  }
  [aria-pressed='true'] > span {
    background: ${({ theme }) => theme.palette.success.main};
    /* Not by its colour alone. */
    box-shadow: inset 0 0 0 2px ${({ theme }) => theme.palette.black[80]};
    font-weight: ${({ theme }) => theme.typography.fontWeightBold};
  }
`
