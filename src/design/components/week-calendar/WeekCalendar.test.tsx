/*
 * Runs the calendar in a real browser and checks what it reports and where its parts lie. The
 * clock stands at a fixed noon, and `span` puts events on the Monday of that week.
 * `renderSelectable` collects the callbacks as short texts, while `drag`, `sendMouse` and
 * `sendTouch` turn hours into pixels. Reports and redraws may come after the input, so most checks
 * poll.
 */
import { format } from 'date-fns'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { dragMouse, placesFrom } from '../../../../testing/dragMouse'
import { Modal } from '../../foundation/modal/Modal'
import type { CalendarEventRecord } from './calendarTypes'
import { WeekCalendar, type WeekCalendarProps } from './WeekCalendar'
import { OwnDrawingSideBySide, RunningNow, ScheduleLanes } from './WeekCalendar.gallery'

// Wednesday noon; the tests work on the Monday of that week.
beforeEach(() => vi.setSystemTime(new Date(2024, 0, 17, 12)))
// Also undoes the timers that some tests switch themselves.
afterEach(() => vi.useRealTimers())

/**
 * Pixels per hour, the least height of an hour row. Noon starts at 300, and `yOf(12)` points at
 * 302.
 */
const HOUR = 25
const columns = page.getByTestId('week-calendar_grid-column')
const monday = columns.first()
const tooltip = page.getByRole('tooltip')
const boundsOf = (element?: Element | null) => element?.getBoundingClientRect() ?? new DOMRect()
/** The middle of the slot that starts at that hour. */
const yOf = (hour: number) => hour * HOUR + 2

/**
 * `Date` carries minutes over, so a `from` of -2 is 22:00 on Sunday and a `to` of 24 is the next
 * midnight.
 */
function span(id: string, from: number, to: number): CalendarEventRecord {
  return {
    id,
    startDate: new Date(2024, 0, 15, 0, from * 60),
    endDate: new Date(2024, 0, 15, 0, to * 60),
  }
}

/**
 * The returned array goes on filling as callbacks fire. `props` come last, so a test can replace a
 * callback or switch it off with `undefined`.
 */
async function renderSelectable(props: WeekCalendarProps = {}) {
  const reports: string[] = []
  const log =
    (mode: string) =>
    ({ id, startDate, endDate }: CalendarEventRecord) => {
      // The id of a new event is left out, so that the expected text does not depend on it.
      const name = mode === 'create' ? mode : `${mode} ${id}`
      reports.push(`${name} ${format(startDate, 'EEE HH:mm')}-${format(endDate, 'HH:mm')}`)
    }
  await render(
    <WeekCalendar
      isSelectable
      events={[span('A', 8, 9)]}
      onCreateEvent={log('create')}
      onEditEvent={log('edit')}
      onDeleteEvent={log('delete')}
      onSelectEvent={log('select')}
      {...props}
    />,
  )
  return reports
}

/** From one hour of Monday to another; within 42 px of its left edge lie blocks and markers. */
const drag = (from: number, to: number, x = 100, sideways = 0) =>
  dragMouse(
    monday.element(),
    [x, yOf(from)],
    [
      [0, 1],
      [sideways, (to - from) * HOUR],
    ],
  )

// The numbers are the hours of press and release, then the distance from the column's left edge
// and the sideways movement. At 100 px the press falls on free slots, at 20 px on a block or
// marker. The shaky click moves 0.16 × 25 = 4 px, which reaches the next ten-minute slot and still
// counts as a click.
describe('with the mouse', () => {
  test.each([
    ['drawing a range', [12, 14], ['create Mon 12:00-14:00']],
    ['drawing up into an event', [9.5, 8.5], ['edit A Mon 08:00-09:30']],
    ['drawing over an event', [7, 11], ['delete A Mon 08:00-09:00', 'create Mon 07:00-11:00']],
    ['drawing to midnight', [22, 24.1, 20], ['create Mon 22:00-00:00']],
    ['a shaky click', [12, 12.16], ['create Mon 12:00-12:10']],
    ['a click just after an event', [9, 9], ['create Mon 09:00-09:10']],
    ['a click beside an event', [8.5, 8.5], []],
    ['a click on an event', [8.5, 8.5, 20], ['select A Mon 08:00-09:00']],
    ['a drag from beside an event', [8.5, 12], []],
    ['a release outside the column', [12, 14, 100, 200], []],
    ['pulling the end marker', [9.2, 11, 20], ['edit A Mon 08:00-11:00']],
    ['pulling the start marker', [7.6, 6, 20], ['edit A Mon 06:00-09:00']],
  ])('%s', async (_, [from = 0, to = 0, ...rest], expected) => {
    const reports = await renderSelectable()
    await drag(from, to, ...rest)
    await expect.poll(() => reports).toEqual(expected)
    // The `events` prop stays as it was, so once the preview is gone one block is left, even after
    // a reported delete.
    await expect.poll(() => document.querySelectorAll('.event').length).toBe(1)
  })

  test('resizing keeps the start of the evening before, and spares a disabled event', async () => {
    const reports = await renderSelectable({
      events: [span('night', -2, 6), { ...span('off', 12, 14), disabled: true }],
    })
    // The first two drags pull at the body and at the end marker of the disabled event, and
    // neither may be reported. The third moves the end of the night event from 6 to 7.
    await drag(13, 16, 20)
    await drag(14.2, 16, 20)
    await drag(6.2, 7, 20)
    await expect.poll(() => reports).toEqual(['edit night Sun 22:00-07:00'])
  })

  // The drag from 15 to 17 leaves no report; the click at 12 gives an event whose start and end
  // are equal.
  test('single times are clicked, not drawn', async () => {
    const reports = await renderSelectable({ isSingleTimeSelection: true })
    await drag(15, 17)
    await drag(12, 12)
    await expect.poll(() => reports).toEqual(['create Mon 12:00-12:00'])
  })

  test('nothing is reported unless selection is on', async () => {
    const reports = await renderSelectable({ isSelectable: false })
    await drag(12, 14)
    expect(reports).toEqual([])
  })

  test.each([
    { isSelectable: true, cursors: ['pointer', 'row-resize', 'row-resize'] },
    { isSelectable: false, cursors: ['default', 'default', 'default'] },
  ])('the cursors of an event, where selection is $isSelectable', async (given) => {
    const { isSelectable, cursors } = given
    // Without a select callback, the pointer cursor can come from resizing alone.
    await renderSelectable({ isSelectable, onSelectEvent: undefined })
    // Matches the block, then its start and end markers, in that order.
    const parts = document.querySelectorAll('.event, .event > *')
    expect(Array.from(parts, (part) => getComputedStyle(part).cursor)).toEqual(cursors)
  })

  // The old block stays in the page at opacity 0 while the preview is drawn at 0.5. The text of a
  // block is its two markers run together. After Escape the release must not report an edit.
  test('a preview stands for the resized event until Escape drops it', async () => {
    const reports = await renderSelectable()
    const blocks = () =>
      [...document.querySelectorAll('.event')].map((block) => [
        block.textContent,
        getComputedStyle(block).opacity,
      ])
    await sendMouse('mousePressed', 9.2)
    await sendMouse('mouseMoved', 11)
    await expect.poll(blocks).toEqual([
      ['08:0009:00', '0'],
      ['08:0011:00', '0.5'],
    ])
    await userEvent.keyboard('{Escape}')
    await sendMouse('mouseReleased', 11)
    await expect.poll(blocks).toEqual([['08:0009:00', '1']])
    expect(reports).toEqual([])
  })
})

test('a finger that rests draws a range; one that taps does not', async () => {
  // A minute's threshold cannot run out by itself during the test, so the press counts as a rest
  // only when the timers are run by hand.
  const reports = await renderSelectable({ pressThreshold: 60_000 })
  vi.useRealTimers()
  // Just the two timeout functions are faked; `Date` stays real, as `sendTouch` stamps its events
  // with it.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await sendTouch('touchStart', 15)
  await sendTouch('touchEnd')
  await sendTouch('touchStart', 12)
  // The touch may reach the page late, so the timers are run again at each poll. `runAllTimers`
  // returns a truthy value, which lets the count through: event A and the preview.
  await expect.poll(() => vi.runAllTimers() && document.querySelectorAll('.event').length).toBe(2)
  await sendTouch('touchMove', 14)
  await sendTouch('touchEnd')
  await expect.poll(() => reports).toEqual(['create Mon 12:00-14:00'])
})

// Three ranges are drawn by mouse, finger and mouse again, and each must be reported once, in that
// order.
test('on a laptop with a touch screen, finger and mouse take turns', async () => {
  const reports = await renderSelectable({ pressThreshold: 0 })
  // They also stamp what the mouse does.
  vi.useRealTimers()
  await drag(15, 16)
  await sendTouch('touchStart', 12)
  await expect.poll(() => document.querySelectorAll('.event').length).toBe(2)
  await sendTouch('touchMove', 14)
  await sendTouch('touchEnd')
  await drag(18, 20)
  const expected = ['create Mon 15:00-16:00', 'create Mon 12:00-14:00', 'create Mon 18:00-20:00']
  await expect.poll(() => reports).toEqual(expected)
})

test('the pointer shows the time of a slot, or the tooltip of an event', async () => {
  await render(
    <WeekCalendar
      timeFormat="hh:mm A"
      events={[{ ...span('A', 8, 9), tooltipMessage: 'Delivery' }]}
    />,
  )
  // At 100 px the pointer is beside the events, so the label shows the slot. At 20 px it is on the
  // event, and the list of one text proves that the slot's label has gone.
  await monday.hover({ position: { x: 100, y: yOf(14.5) } })
  await expect.element(tooltip).toHaveTextContent('02:30 PM')
  await monday.hover({ position: { x: 20, y: yOf(8.5) } })
  await expect
    .poll(() => tooltip.elements().map((shown) => shown.textContent))
    .toEqual(['Delivery'])
  await page.getByText('Monday').hover()
  await expect.element(tooltip).not.toBeInTheDocument()
})

test("a schedule's bar lies in its lane and opens its pinned tooltip by click or key", async () => {
  await render(<ScheduleLanes />)
  const bar = monday.getByRole('button', { name: 'Car park' })
  const pinned = tooltip.filter({ hasText: 'Car park' })
  await bar.click()
  await expect.element(pinned).toBeVisible()
  const [column, block, tip] = [monday, bar, pinned].map((part) => boundsOf(part.element())) as [
    DOMRect,
    DOMRect,
    DOMRect,
  ]
  // The bar's own `left` is 22 px, and it is expected one pixel further from the column's outer
  // edge. Its top is 19 × 25 = 475.
  expect([block.left - column.left, block.top - column.top, block.width]).toEqual([
    23,
    19 * HOUR,
    10,
  ])
  // These are the `left` and `top` that the sample sets for the tooltip of this lane.
  expect([tip.left - block.left, tip.top - block.top]).toEqual([42, 0])
  await page.getByText('Monday').click()
  await expect.element(pinned).not.toBeInTheDocument()
  // The same tooltip must open without a mouse: Tab moves to a bar, and Enter opens what a click
  // would.
  await userEvent.keyboard('{Tab}{Enter}')
  await expect.element(tooltip).toHaveTextContent('Bakery')
  await userEvent.keyboard('{Escape}')
  await expect.element(tooltip).not.toBeInTheDocument()
})

// The block stops the first Escape because its tooltip is open; the second finds none and reaches
// the dialog.
test('Escape closes a tooltip first, and only then a dialog around the calendar', async () => {
  const onClose = vi.fn()
  await render(
    <Modal isOpen onClose={onClose}>
      <ScheduleLanes />
    </Modal>,
  )
  await monday.getByRole('button', { name: 'Bakery' }).click()
  await userEvent.keyboard('{Escape}')
  expect(onClose).not.toHaveBeenCalled()
  await userEvent.keyboard('{Escape}')
  expect(onClose).toHaveBeenCalledOnce()
})

// The end marker hangs below the block, here at the very end of the day, so it needs room past the
// last hour.
test('the marker of an event that lasts until midnight needs no scrolling', async () => {
  await render(<WeekCalendar events={[span('late', 22, 24)]} />)
  await expect.element(monday.getByText('00:00')).toBeInViewport({ ratio: 0.99 })
})

// Both gaps are half an hour, about 12 px, too little for two markers. B hides its start next to A
// but keeps its end next to C, which is disabled.
test('a marker gives way to an enabled neighbour only', async () => {
  await render(
    <WeekCalendar
      events={[span('A', 6, 7.5), span('B', 8, 9), { ...span('C', 9.5, 11), disabled: true }]}
    />,
  )
  await expect.element(page.getByText('08:00')).not.toBeVisible()
  await expect.element(page.getByText('09:00')).toBeVisible()
})

test('now is marked in the column of today, where it splits a running event', async () => {
  const { rerender } = await render(<RunningNow />)
  // The third column is Wednesday, the day the clock is set to.
  const today = columns.nth(2)
  const hourOf = (y: number) => Math.round((y - boundsOf(today.element()).top) / HOUR)
  const marker = boundsOf(today.getByTestId('week-calendar_now-indicator').element())
  expect(hourOf(marker.top + marker.height / 2)).toBe(12)
  const parts = () => [...document.querySelectorAll('[data-todayevent]')].map(boundsOf)
  // The event runs from 11 to 14 and is split at noon.
  expect(parts().map(({ top, bottom }) => [top, bottom].map(hourOf))).toEqual([
    [11, 12],
    [12, 14],
  ])

  // This event runs from Monday to Friday and so covers the present, yet with today switched off
  // it must not be split.
  await rerender(<WeekCalendar isTodayDisabled events={[span('week', 0, 100)]} />)
  await expect.element(page.getByText('Today')).not.toBeInTheDocument()
  expect(parts()).toEqual([])
})

test('the hours scroll to the given time, and the day names stay over their columns', async () => {
  await render(
    <div style={{ width: 600, height: 250 }}>
      <WeekCalendar testId="t" isResponsive columnWidth="132px" scrollToTime={new Date()} />
    </div>,
  )
  const content = document.getElementById('gridContent-t')
  // Noon is 12 × 25 = 300 px down.
  expect(content?.scrollTop).toBe(12 * HOUR)
  content?.scrollBy({ left: 300 })
  const [name, column] = [page.getByTestId('gridHeaderContentItem-t').last(), columns.last()]
  expect(boundsOf(column.element()).width).toBe(132)
  await expect.poll(() => boundsOf(name.element()).left).toBe(boundsOf(column.element()).left)
})

test('the day names stand over their columns before any size is reported', async () => {
  // With `observe` doing nothing, no size is ever reported, so the first layout has to be right by
  // itself.
  const observe = vi.spyOn(ResizeObserver.prototype, 'observe').mockReturnValue()
  await render(
    <div style={{ height: 250 }}>
      <WeekCalendar testId="t" timeFormat="hh:mm a" />
    </div>,
  )
  observe.mockRestore()
  const name = page.getByTestId('gridHeaderContentItem-t').last()
  expect(boundsOf(name.element())).toMatchObject({
    left: expect.closeTo(boundsOf(columns.last().element()).left, 1),
  })
})

test('own drawings get the side-by-side layout, for new events too', async () => {
  await render(<OwnDrawingSideBySide />)
  const lefts = ['Rack', 'Case 1', 'Case 2'].map(
    (name) => page.getByText(name).element().style.left,
  )
  // The offsets are percentages, of which `parseInt` keeps the whole part: three events side by
  // side start at 0, 33 and 66.
  expect(lefts.map((left) => Number.parseInt(left, 10))).toEqual([0, 33, 66])
  await dragMouse(columns.last().element(), [100, yOf(2)], [[0, HOUR]])
  await expect.element(columns.last().getByText('03:00')).toBeVisible()
})

test('a drag redraws no event but its preview', async () => {
  const onRender = vi.fn(() => null)
  await renderSelectable({ events: [{ ...span('A', 8, 9), onRender }] })
  // Forgets the first drawing, so that only calls made during the drag count.
  onRender.mockClear()
  await drag(12, 14)
  expect(onRender).not.toHaveBeenCalled()
})

/**
 * At 20 px from the left edge the point lies on a block or marker where there is one.
 */
function pointAt(hour: number) {
  return placesFrom(monday.element(), [20, 0])([0, yOf(hour)])
}

/**
 * Sends a single step, so that a test can look at the page between press and release.
 */
function sendMouse(type: 'mousePressed' | 'mouseMoved' | 'mouseReleased', hour: number) {
  return cdp().send('Input.dispatchMouseEvent', {
    type,
    ...pointAt(hour),
    button: 'left',
    clickCount: 1,
  })
}

/**
 * A lifted finger has no touch point, so `touchEnd` is sent without an hour. An hour of 0 would
 * count as none as well.
 */
function sendTouch(type: 'touchStart' | 'touchMove' | 'touchEnd', hour?: number) {
  // Stamped long enough ago for a mouse to count again.
  const timestamp = Date.now() / 1000 - 2
  return cdp().send('Input.dispatchTouchEvent', {
    type,
    timestamp,
    touchPoints: hour ? [pointAt(hour)] : [],
  })
}
