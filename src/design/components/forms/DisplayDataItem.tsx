/*
 * Shows a label and a value side by side, or the value alone across the full width. The value
 * comes from `value`, then from `data` under `dataKey`, then from the fallback text. While
 * loading, a skeleton of the same width takes its place, so the line keeps its layout when the
 * value arrives.
 */
import type { ReactNode } from 'react'
import { Tooltip } from '../../foundation/feedback/Tooltip'
import { Div } from '../../foundation/styling/primitives'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { SkeletonLoader } from '../page-state/Skeleton'

type Value = string | number | null | undefined

export interface DisplayDataItemProps<Key extends string> {
  label?: string
  value?: Value
  /** With `dataKey`, where the value is read when `value` has none. */
  data?: { [Field in NoInfer<Key>]?: Value }
  /**
   * `Key` is inferred from here alone, so `data` is checked against this name and does not widen
   * it.
   */
  dataKey?: Key
  fallBackValue?: string
  isLoading?: boolean
  /**
   * Hides even a value that was given, in favour of the fallback. While `isLoading` is also set,
   * the skeleton still wins.
   */
  isLoadingFailed?: boolean
  toolTipMessage?: ReactNode
  styles?: PartStyles
  testId?: string
}

/** One line of an information panel. An empty text and zero count as no value. */
export function DisplayDataItem<Key extends string>(props: DisplayDataItemProps<Key>) {
  const { label, value, data, dataKey, fallBackValue = '-', toolTipMessage } = props
  const { palette, typography } = useTheme()
  // The `||` passes over each empty or zero candidate: `value` "" with "B" in `data` shows "B",
  // while `value` 0 without `data` shows "-".
  const shown = (!props.isLoadingFailed && (value || (dataKey && data?.[dataKey]))) || fallBackValue
  const width = label ? '50%' : '100%'

  return (
    <Div
      testId={props.testId}
      display="flex"
      alignItems="center"
      minHeight={24}
      fontSize={typography.fontSizeSmall}
      {...props.styles?.root}
    >
      {label && (
        <Div
          width="50%"
          flexGrow={1}
          pr="8px"
          boxSizing="border-box"
          color={palette.text.secondary}
          title={label}
        >
          {`${label} `}
        </Div>
      )}
      {props.isLoading ? (
        <SkeletonLoader height={24} width={width} />
      ) : (
        // The title stands here because the value itself ignores the pointer.
        <Div width={width} title={String(shown)}>
          <Tooltip
            testId="formGroup-displayDataItem-tooltip"
            placement="left"
            message={toolTipMessage}
            disableToolTip={!toolTipMessage}
            styles={{ root: { width: '100%' } }}
          >
            <Div
              width="100%"
              color={palette.primary.main}
              textAlign={label ? 'left' : 'center'}
              wordWrap="break-word"
              pointerEvents="none"
            >
              {shown}
            </Div>
          </Tooltip>
        </Div>
      )}
    </Div>
  )
}
