import type { ReactNode } from 'react'
import { styled } from '@/design/foundation/styling/styled'
import { EquipmentItemHeader } from '@/runtime/devices/EquipmentItemHeader'
import type { DeviceRecord } from '@/unit/devices/deviceRecord'

interface DeviceFrameProps {
  device: DeviceRecord
  /** The children are cards, with room around them. */
  hasCards?: boolean
  children: ReactNode
}

/** The device's header strip above a column that takes the rest of the page. */
export function DeviceFrame({ device, hasCards, children }: DeviceFrameProps) {
  return (
    <Page>
      <EquipmentItemHeader device={device} noTimeStamp />
      <Body $hasCards={hasCards}>{children}</Body>
    </Page>
  )
}

const Page = styled('div')`
  display: flex;
  flex-direction: column;
  height: 100%;
`

const Body = styled('div')<{ $hasCards?: boolean }>`
  display: flex;
  flex: 1 1 0;
  flex-direction: column;
  gap: ${({ theme }) => theme.spacing.md}px;
  min-height: 0;
  padding: ${({ theme, $hasCards }) => ($hasCards ? `min(${theme.spacing.md}px, 2vw)` : 0)};
  overflow: auto;
`

/** Takes the height that the frame has left. */
export const FillingCard = styled('div')<{ $minHeight: number }>`
  position: relative;
  display: flex;
  flex: 1 0 0;
  flex-direction: column;
  min-height: ${({ $minHeight }) => $minHeight}px;
  border-radius: ${({ theme }) => theme.shape.borderRadius}px;
  background: ${({ theme }) => theme.palette.common.white};
  box-shadow: ${({ theme }) => theme.shadows[2]};
`
