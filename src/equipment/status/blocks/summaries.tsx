import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { type Row, toParameterRow } from '../rules/rows'
import type { StatusParameter } from '../rules/statusRecord'
import type { Summary } from '../rules/summarySets'
import { splitMainValue } from '../rules/valueText'
import { StatusBigValue } from './StatusBigValue'
import { StatusRows } from './StatusRow'
import { StatusSummarySection } from './StatusSummarySection'

interface ValueColumnProps {
  /** Default: "Value". */
  textId?: string
  /** With its unit, such as "4.5 °C". */
  text: string | undefined
  rows?: readonly Row[]
  isLoading: boolean
  testId?: string
}

/** A column of the summary band: one value shown large, and any rows below it. */
export function ValueColumn(props: ValueColumnProps) {
  const { textId = 't133', text, rows = [], isLoading, testId } = props
  const { t } = useTranslation()
  return (
    <>
      <StatusBigValue
        label={t(textId)}
        {...splitMainValue(text)}
        isLoading={isLoading}
        valueTestId={testId}
      />
      <StatusRows rows={rows} isLoading={isLoading} />
    </>
  )
}

interface SetSummaryProps extends Summary {
  /** Below the rows of the second column. */
  icons?: ReactNode
  isLoading: boolean
}

/** The summary band of the parameters that were found for a set, under the unit's own labels. */
export function SetSummary(props: SetSummaryProps) {
  const { main, icons, isLoading, isOffline } = props
  const { primary, secondary } = (isLoading && props.blankRows) || props
  const { t } = useTranslation()
  const { textId, label } = toParameterRow(main ?? {})

  function drawRows(parameters: readonly StatusParameter[], testId: string) {
    return (
      <StatusRows rows={parameters.map(toParameterRow)} isLoading={isLoading} testId={testId} />
    )
  }

  return (
    <StatusSummarySection
      summaryContent1={
        (isLoading || (main?.name && main.value)) && (
          <StatusBigValue
            label={textId ? t(textId) : label}
            {...splitMainValue(isOffline ? undefined : main?.value)}
            isLoading={isLoading}
          />
        )
      }
      summaryContent2={
        <>
          {drawRows(primary, 'summaryContent2')}
          {icons}
        </>
      }
      summaryContent3={secondary && drawRows(secondary, 'summaryContent3')}
    />
  )
}
