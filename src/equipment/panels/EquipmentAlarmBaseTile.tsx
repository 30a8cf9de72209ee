import type { ReactNode } from 'react'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { TitledEmptyState } from '@/design/components/page-state/TitledEmptyState'
import { innerFocusRing } from '@/design/foundation/keyboard/focusRing'
import { Card, type CardProps } from '@/design/foundation/layout/Card'
import { styled } from '@/design/foundation/styling/styled'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import {
  EquipmentBaseTileHeader,
  type EquipmentBaseTileHeaderProps,
} from './EquipmentBaseTileHeader'

export interface EquipmentAlarmBaseTileProps extends EquipmentBaseTileHeaderProps {
  /** In place of the header that the title, subtitle and icon make. */
  header?: ReactNode
  isLoading?: boolean
  /** Counts only with an `emptyMessage`. */
  isEmpty?: boolean
  emptyMessage?: string
  /** Lays the children out in a row that scrolls. */
  scrollHorizontal?: boolean
  styles?: CardProps['styles']
  testId?: string
  children?: ReactNode
}

const HEADER_HEIGHT = 50
const PLACEHOLDER_HEIGHT = 120

/** The card around each panel of a device. Without content it is its header alone. */
export function EquipmentAlarmBaseTile(props: EquipmentAlarmBaseTileProps) {
  const { header, isLoading, isEmpty = true, emptyMessage, styles, testId, children } = props
  const saysEmpty = isEmpty && Boolean(emptyMessage)

  function drawContent() {
    if (saysEmpty && !isLoading) {
      const root = { position: 'absolute', top: 0, left: 0 } as const
      return <TitledEmptyState title={emptyMessage} size="small" styles={{ root }} />
    }
    if (!children) return null
    return (
      <>
        {props.scrollHorizontal ? (
          // The keyboard has to reach what lies beyond the edge.
          <ScrollingRow tabIndex={0}>{children}</ScrollingRow>
        ) : (
          children
        )}
        {/* It covers the content, whose height is then right from the start. */}
        {isLoading && <SpinnerOverlay size={SpinnerSize.xSmall} />}
      </>
    )
  }

  return (
    <Card
      header={header ?? <EquipmentBaseTileHeader {...props} />}
      testIds={{ root: testId }}
      styles={{
        ...styles,
        header: { boxSizing: 'border-box', height: HEADER_HEIGHT, py: 0, ...styles?.header },
        content: {
          ...((isLoading || saysEmpty) && { minHeight: PLACEHOLDER_HEIGHT }),
          ...(props.scrollHorizontal && { p: 0 }),
          ...styles?.content,
        },
      }}
    >
      {drawContent()}
    </Card>
  )
}

const ScrollingRow = styled('div')`
  display: flex;
  gap: ${({ theme }) => theme.spacing.sm}px;
  padding: ${({ theme }) => theme.spacing.md}px;
  overflow-x: auto;
  ${innerFocusRing}
`
