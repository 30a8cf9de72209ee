/*
 * Lays out the devices of a rack as a grid of tiles, one for each entry in the polled record. A
 * record without devices gives an empty grid. Clicks pass through dropSecondClick in the capture
 * phase, before the handlers of the tiles see them.
 */
import { mediaQuery } from '@/design/foundation/styling/mediaQueries'
import { styled } from '@/design/foundation/styling/styled'
import { dropSecondClick } from '@/runtime/routing/dropSecondClick'
import { fetchRack } from '@/unit/devices/deviceFetchers'
import { StatusPanels } from '../blocks/panels'
import { DeviceDataFetcher, type StatusViewProps } from '../DeviceDataFetcher'
import { RackDeviceTile } from './RackDeviceTile'

export function RackPackStatusView({ initialData, units }: StatusViewProps) {
  return (
    <DeviceDataFetcher fetchBaseKey="rack_pack" fetchFn={fetchRack} {...{ initialData, units }}>
      {({ polled }) => (
        <Grid onClickCapture={dropSecondClick}>
          {polled.devices?.map((device) => (
            <RackDeviceTile key={device.id} device={device} units={units} />
          ))}
        </Grid>
      )}
    </DeviceDataFetcher>
  )
}

/**
 * Above the second breakpoint there are three equal columns; the minimum of 0 lets a column become
 * narrower than its content.
 */
const Grid = styled(StatusPanels)`
  ${({ theme }) => mediaQuery(`(width > ${theme.breakpoints[1]})`)`
    grid-template-columns: repeat(3, minmax(0, 1fr));
  `}
`
