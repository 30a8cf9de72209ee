/*
 * Lays out the alarms tile and one tile per device type in a fixed grid, where one tile at a time
 * can be maximised. The name of that tile lives in the address: a tile's callbacks navigate, and
 * the changed query comes back as `maximized` on the next drawing.
 */
import { useCallback } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { Col, Row } from '@/design/foundation/layout/Grid'
import { ResizeDetector } from '@/design/foundation/layout/ResizeDetector'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { useQueryParams } from '@/runtime/hooks/useQueryParams'
import { routes } from '@/runtime/routing/routes'
import { type DeviceTypeName, toDeviceGroup } from '@/unit/devices/deviceTypes'
import { ActiveAlarmsTile } from './ActiveAlarmsTile'
import { DevicesByTypeTile } from './DevicesByTypeTile'
import { getTileSpans } from './tileGeometry'

export function FixedDashboardLayout({ deviceTypes }: { deviceTypes: DeviceTypeName[] }) {
  const { xxs, sm, xlg } = spacingPx(useTheme())
  const { maximized, onMaximize, onMinimize } = useMaximizedTile()
  const tiles = ['alarms', ...deviceTypes] as const
  // Compared with the tiles present, as the address may name one that is not here; then none
  // counts as maximised and none is made inert.
  const isAnyMaximized = tiles.some((name) => name === maximized)
  // One device type makes two tiles with the alarms, which take one row; with two types there are
  // three tiles, and two rows are counted.
  const rowCount = deviceTypes.length === 1 ? 1 : 2

  // While one tile is maximised the others lie beneath it, so they are made inert and can take
  // neither focus nor clicks.
  function drawTile(name: (typeof tiles)[number], position: number, height: number) {
    const isMaximized = name === maximized
    const tile = { height, rowCount, isMaximized, onMinimize }
    return (
      <Col
        key={name}
        testId={`device-widget-${name === 'alarms' ? name : toDeviceGroup(name)}`}
        inert={isAnyMaximized && !isMaximized}
        px={[xxs, sm]}
        pb={[sm, xlg]}
        {...getTileSpans(deviceTypes.length, position)}
      >
        {name === 'alarms' ? (
          <ActiveAlarmsTile {...tile} onMaximize={onMaximize} />
        ) : (
          <DevicesByTypeTile {...tile} type={name} onMaximize={onMaximize} />
        )}
      </Col>
    )
  }

  return (
    <ResizeDetector>
      {({ height }) => (
        <Div testId="homePage-deviceTypes-widget-container" px={[xxs, sm]}>
          <Row mx={0}>{tiles.map((name, position) => drawTile(name, position, height))}</Row>
        </Div>
      )}
    </ResizeDetector>
  )
}

/** It stands in the address, so that the browser's back button restores the tile too. */
function useMaximizedTile() {
  const navigate = useNavigate()
  const { search } = useLocation()
  const onMaximize = useCallback(
    (name: string) => {
      // Starts from the present query, so other parameters survive: `?a=1` becomes
      // `?a=1&maximized=alarms`.
      const query = new URLSearchParams(search)
      query.set('maximized', name)
      void navigate(`${routes.pages.home}?${query}`)
    },
    [navigate, search],
  )
  // Replaces the history entry, so that going back does not maximise the tile again. The whole
  // query goes with it, not only `maximized`.
  const onMinimize = useCallback(() => navigate(routes.pages.home, { replace: true }), [navigate])
  return { maximized: useQueryParams().get('maximized'), onMaximize, onMinimize }
}
