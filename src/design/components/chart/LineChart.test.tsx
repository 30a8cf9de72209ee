/*
 * Renders the charts in a real browser and judges them by what is drawn: visible texts, SVG path
 * data and measured boxes. A line is found by its stroke colour, and a tick's position by the
 * centre of its label. Drawing happens some time after rendering, so the tests wait for a label or
 * poll before they measure.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { dragMouse } from '../../../../testing/dragMouse'
import { LineChart } from './LineChart'
import { LinesWithGapAndTooltip, SliderAndRegions, Steps } from './LineChart.gallery'

const label = (text: string) => page.getByText(text, { exact: true })
const boxOf = (selector: string) => document.querySelector(selector)?.getBoundingClientRect()
/**
 * Gives an empty text when no such line is drawn, which is how the tests recognise a hidden line.
 */
const pathOf = (color: string) =>
  document.querySelector(`path[stroke="${color}"][fill="none"]`)?.getAttribute('d') ?? ''

function centreOf(text: string) {
  const { left, width } = label(text).element().getBoundingClientRect()
  return left + width / 2
}

// Loads the lazily fetched chart code ahead, with a minute's limit, so that the first test does
// not spend its own time on it.
beforeAll(() => import('./ChartCanvas').then(() => {}), 60_000)

test('a missing value is a gap, and the tooltip reports the point under the mouse', async () => {
  await render(<LinesWithGapAndTooltip />)
  await expect.element(label('Meat')).toBeVisible()
  // Each M in a path starts a new stroke: Dairy runs through in one, while Meat is broken in two
  // by its missing value at 15:00.
  expect([pathOf('#F1C40F'), pathOf('#1BBC9B')].map((d) => d.match(/M/g)?.length)).toEqual([1, 2])

  await page.getByTestId('temperatures').hover({ position: { x: centreOf('04:00'), y: 100 } })
  await expect.element(page.getByRole('status')).toHaveTextContent('Dairy at 04:00')
  await expect.element(label('4.9')).toBeVisible()
  // Moves the mouse out of the chart, which has to take the tooltip away.
  await userEvent.hover(page.getByRole('status'))
  await expect.element(page.getByRole('status')).toHaveTextContent('No point')
})

test('a region covers the whole bands of its start and its end', async () => {
  await render(<SliderAndRegions />)
  await expect.element(label('06:00')).toBeVisible()
  // Neighbouring labels stand one band apart. The region from 06:00 to 08:00 therefore begins half
  // a band before the centre of 06:00 and is three bands wide. A precision of -0.5 allows a
  // difference of about 1.6px.
  const band = centreOf('07:00') - centreOf('06:00')
  expect(boxOf('path[fill="#46b9f3"]')?.left).toBeCloseTo(centreOf('06:00') - band / 2, -0.5)
  expect(boxOf('path[fill="#46b9f3"]')?.width).toBeCloseTo(3 * band, -0.5)
  expect(boxOf('path[fill="#E2000F"]')?.width).toBeCloseTo(band, -0.5)
})

test('the slider narrows the range, and new data keeps range and hidden lines', async () => {
  await render(<SliderAndRegions />)
  await expect.element(label('at 00:00')).toBeVisible()
  const handle = document.querySelector('path[fill="#FFFFFF"][stroke="#686868"]') as Element
  await dragMouse(
    handle,
    [4, 7],
    [
      [100, 0],
      [600, 0],
    ],
  )
  await expect.element(label('at 12:00')).toBeVisible()
  await label('Meat').click({ force: true })
  await expect.poll(() => pathOf('#1BBC9B')).toBe('')

  const before = pathOf('#F1C40F')
  await page.getByRole('button', { name: 'New readings' }).click()
  // Waits for the new curve first; otherwise the checks below could pass on the old drawing. The
  // label 06:00 must stay away because the chosen range begins at 12:00.
  await expect.poll(() => pathOf('#F1C40F')).not.toBe(before)
  expect([label('06:00').query(), pathOf('#1BBC9B')]).toEqual([null, ''])
  await expect.element(label('at 12:00')).toBeVisible()
})

test('"vh" steps go down before they go on, between the two given ticks', async () => {
  await render(<Steps />)
  await expect.element(label('Off')).toBeVisible()
  // Every value above 0 is written as "On", so an extra tick between 0 and 1 would show up as a
  // second label.
  expect(label('On').elements()).toHaveLength(1)
  const corners = Array.from(pathOf('#34495E').matchAll(/([\d.]+) ([\d.]+)/g), ([, x, y]) => ({
    x,
    y,
  }))
  // The first corner at another height than the start. The compressor is on at 00:00 and 01:00 and
  // off at 02:00, so the drop belongs at 01:00; a step that went across first would drop at 02:00.
  const firstOff = corners.find(({ y }) => y !== corners[0]?.y)
  expect(Number(firstOff?.x)).toBeCloseTo(centreOf('01:00'), -0.5)
})

test('the highest value gives way to a tick beside it', async () => {
  // The maximum 4.1 lies so near the tick 4 that only one of the two labels may remain.
  const lines = [-3.4, 1, 4.1].map((y, x) => ({ x, y, groupName: 'Air' }))
  await render(<LineChart height={400} lines={lines} yAxis={{ min: -3.4, max: 4.1 }} />)
  await expect.element(label('4')).toBeVisible()
  await expect.element(label('4.1')).not.toBeInTheDocument()
})

// With 300 samples in a chart 300px wide, each has less than a pixel's distance to the next, and
// the dots are left out.
test.each([
  [60, 60],
  [300, 0],
])('of %i samples in a narrow chart, %i have a dot', async (count, dots) => {
  const lines = Array.from({ length: count }, (_, x) => ({ x, y: x % 7, groupName: 'Air' }))
  await render(<LineChart height={250} width={300} lines={lines} point={{ size: 3 }} />)
  await expect.element(label('Air')).toBeVisible()
  // A circle, which the legend's icon is not.
  const findDots = () => document.querySelectorAll('path[fill="#F1C40F"][d^="M1 0A"]')
  await expect.poll(() => findDots().length).toBe(dots)
})

test('a legend of several pages cuts no name in half', async () => {
  const lines = Array.from({ length: 9 }, (_, y) => ({ x: '10:00', y, groupName: `Sensor ${y}` }))
  await render(<LineChart height={300} width={300} lines={lines} />)
  const name = label('Sensor 0')
  await expect.element(name).toBeVisible()
  const { left, top, bottom } = name.element().getBoundingClientRect()
  // What the legend's frame cuts off cannot be hit either.
  const isShownAt = (y: number) =>
    document.elementFromPoint(left + 2, y)?.closest('[clip-path]') ===
    name.element().closest('[clip-path]')
  // Tests a point 3px inside the upper and the lower edge of the name; both must hit something
  // within the same clipped group.
  expect([top + 3, bottom - 3].map(isShownAt)).toEqual([true, true])
})

test('a name from a unit is shown as text, in a chart that needs no height or range', async () => {
  const onReady = vi.fn()
  const lines = ['a', 'b'].map((x) => ({ x, y: 5, groupName: '<b>Cold</b>' }))
  const chart = (data: typeof lines) => (
    <LineChart
      testId="chart"
      lines={data}
      yAxis={{ min: 5, max: 5 }}
      customConfiguration={{ onReady }}
    />
  )
  // Starts without data and adds it later: `onReady` must have run for the empty chart and must
  // not run again for the new lines.
  const { rerender } = await render(chart([]))
  await expect.poll(() => onReady).toHaveBeenCalled()
  await rerender(chart(lines))
  await page.getByTestId('chart').hover()
  // The name stands once in the legend and once in the tooltip, both times with its tags as plain
  // text.
  await expect.poll(() => label('<b>Cold</b>').elements().length).toBe(2)
  expect(onReady).toHaveBeenCalledOnce()
})

test.each([
  { autoFit: true, width: 300 },
  { autoFit: false, width: 600 },
])('own fields are read, and with autoFit $autoFit it ends $width px wide', async (expected) => {
  const customConfiguration = {
    data: [{ time: '10:00', degrees: -18, sensor: 'Freezer' }],
    xField: 'time',
    yField: 'degrees',
    seriesField: 'sensor',
    autoFit: expected.autoFit,
  }
  const onMouseEnter = vi.fn()
  const chart = (width: number) => (
    <LineChart testId="chart" height={200} {...{ width, customConfiguration, onMouseEnter }} />
  )
  // Drawn 600px wide and then narrowed to 300px: with `autoFit` the SVG follows to 300, without it
  // the SVG stays at 600.
  const { rerender } = await render(chart(600))
  await expect.element(label('Freezer')).toBeVisible()
  await rerender(chart(300))
  await page.getByTestId('chart').hover()
  await expect
    .poll(() => onMouseEnter.mock.lastCall?.[0])
    .toMatchObject({ x: '10:00', y: -18, groupName: 'Freezer' })
  await expect.poll(() => boxOf('svg')?.width).toBe(expected.width)
})
