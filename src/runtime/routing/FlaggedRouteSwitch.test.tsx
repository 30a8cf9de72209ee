import { MemoryRouter, useLocation, useParams } from 'react-router'
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { FixedFlags } from '../../../testing/FixedFlags'
import { FlaggedRouteSwitch, type RouteEntry } from './FlaggedRouteSwitch'
import { GuardedSwitch } from './GuardedSwitch'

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
