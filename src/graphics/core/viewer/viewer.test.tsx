/*
 * Browser tests for the viewer's mode, its zoom buttons and the details of a clicked point. Each
 * component is rendered through inApp, which gives it a router at a chosen address and a set of
 * feature flags. The chart is replaced by a paragraph that prints the props it was given, so a
 * test can read which device reached it. Most expectations compare texts, collected by textOf into
 * one line with bars between them.
 */
import type { ReactNode } from 'react'
import { MemoryRouter, useLocation, useNavigationType } from 'react-router'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render, renderHook } from 'vitest-browser-react'
import type { HistoryDevice } from '@/equipment/history/historyRules'
import { FixedFlags } from '../../../../testing/FixedFlags'
import { DataPointDetails, ParameterDetails } from './PointDetails'
import { useViewerSelection } from './useViewerSelection'
import { useZoomFactor } from './useZoomFactor'
import { ZoomControls } from './ZoomControls'

// The chart has tests of its own; here it only tells what it was given.
vi.mock('@/equipment/history/EquipmentHistoryPlot', () => ({
  EquipmentHistoryPlot: ({
    device,
    param,
  }: {
    device: HistoryDevice
    param?: { vid?: string }
  }) => <p data-testid="chart">{[device.host, device.ctrl_val, param?.vid].join('/')}</p>,
}))

const CASE: HistoryDevice = {
  host: '12',
  addr: '3',
  nodetype: '16',
  ctrl_val: '-20 °C',
  id: 'x',
  deviceType: 'refrig',
}
/**
 * The last part of the id, 2532, is what the chart receives as its vid, and defrost 1 is shown as
 * On.
 */
const AIR = {
  id: 'generic_12-16-3-0-0-0-0-0-0-0-0-2532',
  name: 'Air',
  nodetype: '16',
  value: '0',
  _: '0 °C',
  defrost: 1,
}

const inApp = (content: ReactNode, address = '/', flags = {}) => (
  <FixedFlags flags={flags}>
    <MemoryRouter initialEntries={[address]}>{content}</MemoryRouter>
  </FixedFlags>
)
/**
 * Takes an element's text only where its first child is a text node. For an element that starts
 * with another element nodeValue is null, and flatMap drops the empty array put in its place.
 */
const textOf = (container: Element) =>
  [...container.querySelectorAll('*')]
    .flatMap(({ firstChild }) => firstChild?.nodeValue?.trim() ?? [])
    .join('|')

test('the mode stands in the address, and the list has no zoom buttons', async () => {
  function Screen() {
    const { selection, setSelection } = useViewerSelection('v')
    const { pathname, search } = useLocation()
    const other = selection === 'graphedit' ? 'parameters' : 'graphedit'
    return (
      <>
        <button type="button" onClick={() => setSelection(other)}>
          {`${useNavigationType()} ${pathname}${search}`}
        </button>
        <ZoomControls zoomHandler={() => {}} onClickToFit={() => {}} />
      </>
    )
  }
  // The value 1 is not 'true', so the screen starts as the drawing although the key is present.
  await render(inApp(<Screen />, '/graphic-viewer/v?listview=1&a=b'))
  await expect.element(page.getByRole('button', { name: 'Fit to screen' })).toBeVisible()
  await page.getByText('POP').click()
  await expect.element(page.getByTestId('zoomIn-button')).not.toBeInTheDocument()
  await page.getByText('PUSH /graphic-viewer/v?listview=true&a=b').click()
  // The exact match matters: a query left behind after the path would pass a looser one.
  await expect.element(page.getByText('REPLACE /graphic-viewer/v', { exact: true })).toBeVisible()
})

test('the buttons zoom out five steps, and as far again after a new trigger', async () => {
  // 1.2 counts as 12 tenths. Zooming out is allowed at 12, 10, 8, 6 and 4 and refused at 2, so
  // nine clicks reach the canvas five times.
  const canvas = { zoomFactor: 1.2, zoomIn: vi.fn(), zoomOut: vi.fn() }
  const { result, rerender } = await renderHook((trigger) => useZoomFactor(canvas, trigger), {
    initialProps: 1,
  })
  const stepsOut = () => {
    canvas.zoomOut.mockClear()
    for (let click = 0; click < 9; click++) result.current.zoomOut()
    return canvas.zoomOut.mock.calls.length
  }
  expect(stepsOut()).toBe(5)
  // One step in lifts the count from 2 to 4, which allows one step out, provided that a rerender
  // with the same trigger keeps the count.
  result.current.zoomIn()
  await rerender(1)
  expect(stepsOut()).toBe(1)
  // The mock's zoomFactor is still 1.2, so the new count starts at 12 again.
  await rerender(2)
  expect(stepsOut()).toBe(5)
})

test("a node's rows follow the polls, its chart only another device", async () => {
  const details = (device?: HistoryDevice) =>
    inApp(<DataPointDetails device={device} parameter={AIR} />)
  const { container, rerender } = await render(details(CASE))
  await rerender(details({ ...CASE, ctrl_val: '-22 °C' }))
  // The setpoint row shows the new -22 °C, while the chart still holds the device it was first
  // given, with -20 °C.
  expect(textOf(container)).toBe(
    'Parameter|Air|Device name|N/A|Unit|12|Address|3|Value|0 °C|Setpoint|-22 °C|Alarm|Off|Defrost|On|12/-20 °C/2532|Go to device',
  )
  await rerender(details({ ...CASE, host: '1' }))
  await expect.element(page.getByTestId('chart')).toHaveTextContent(/^1\//)
  await rerender(details(undefined))
  expect(textOf(container)).toBe('Go to device')
})

test.each([
  [CASE, true, '/equipment/refrig_x/status'],
  [CASE, false, '/equipment'],
  [{ nodetype: '1' }, true, '/equipment?device_type=misc'],
  [{ nodetype: '6' }, true, '/equipment?device_type=meter'],
])('a node without a value warns, and links on (%#)', async (device, Equipment, address) => {
  await render(inApp(<DataPointDetails device={device} />, '/', { Equipment }))
  await expect.element(page.getByTestId('warning-Alert')).toBeVisible()
  await expect.element(page.getByRole('link')).toHaveAttribute('href', address)
})

test("a parameter's unit comes from its id, with no device needed", async () => {
  const sensor = { id: 'misc_12-2-41-0-0-1-1', nodetype: '2', value: '24.1' }
  const { container } = await render(inApp(<ParameterDetails param={sensor} />))
  expect(textOf(container)).toBe('Type|Sensor|Unit|12|Value|24.1')
})
