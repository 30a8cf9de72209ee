import { pause } from '@/lib/pause'
import type { RunningSite } from '../simulator/startSite'

/** As after a change of the VPN: the units of `next` answer where those of `former` did. */
export async function takePlace(next: RunningSite, former: RunningSite) {
  for (const [place, unit] of former.units.entries()) {
    const { port } = unit
    await unit.move()
    await next.units[place]?.move(port)
  }
  // Node would send the next request through a connection that has just been closed.
  await pause(100)
}
