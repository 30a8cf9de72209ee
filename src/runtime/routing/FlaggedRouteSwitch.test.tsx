import { Link, MemoryRouter, useLocation, useParams } from 'react-router'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { FixedFlags } from '../../../testing/FixedFlags'
import { FlaggedRouteSwitch, type RouteEntry } from './FlaggedRouteSwitch'
import { GuardedSwitch } from './GuardedSwitch'
import { lazyComponent } from './lazyComponent'

const ENTRIES: RouteEntry[] = [
  { path: '/device/:id/status', component: Screen, props: { name: 'status' }, flag: 'History' },
  { path: '/device/:id/point/:point', component: Screen, props: { name: 'point' }, exact: false },
]

function Screen({ name }: { name: string }) {
  const { id, point = '' } = useParams()
  return `${name} of ${id}${point} `
}

function Path() {
  return `at ${useLocation().pathname}`
}

test.each([
  { path: '/device/a', expected: 'status of a at /device/a/status' },
  { path: '/device/a', History: false, expected: 'at /device/a/status' },
  { path: '/device/a', redirectToIndex: false, expected: 'at /device/a' },
  { path: '/device/a/status/more', expected: 'at /device/a/status/more' },
  { path: '/device/a/point/7/more', expected: 'point of a7 at /device/a/point/7/more' },
])('$path shows "$expected"', async ({ path, History = true, redirectToIndex, expected }) => {
  const element = <FlaggedRouteSwitch routes={ENTRIES} redirectToIndex={redirectToIndex} />
  const { container } = await render(
    <FixedFlags flags={{ History }}>
      <MemoryRouter initialEntries={[path]}>
        <GuardedSwitch routes={[{ path: '/device/:id', element }]} />
        <Path />
      </MemoryRouter>
    </FixedFlags>,
  )
  await expect.poll(() => container.textContent).toBe(expected)
})

test('while the code of the next screen is on its way, the last one makes way for a spinner', async () => {
  const Late = lazyComponent<object>(() => new Promise(() => {}))
  const routes = [
    { path: '/list', component: () => 'The list' },
    { path: '/edit', component: Late },
  ]
  await render(
    <MemoryRouter initialEntries={['/list']}>
      <FixedFlags>
        <Link to="/edit">Edit</Link>
        <FlaggedRouteSwitch routes={routes} redirectToIndex={false} />
      </FixedFlags>
    </MemoryRouter>,
  )
  await page.getByRole('link').click()
  await expect.element(page.getByTestId('spinner-wrapper')).toBeVisible()
  await expect.element(page.getByText('The list')).not.toBeInTheDocument()
})
