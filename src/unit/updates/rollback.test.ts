import { setTimeout as sleep } from 'node:timers/promises'
import { expect, onTestFinished, test, vi } from 'vitest'
import { oneUnitSite } from '../../../simulator/sites/smallSites'
import type { Trouble } from '../../../simulator/trouble'
import { logInToSite } from '../../../testing/logInToSite'
import { endLogin } from '../wire/loginNumber'
import { resetProxyConfig, setProxyConfig } from '../wire/proxy'
import { rollBackSoftware } from './rollback'

vi.mock('@/lib/pause', () => ({ pause: (milliseconds: number) => sleep(milliseconds / 100) }))

test('the restart breaks off an order also after its user has logged out', async () => {
  const { main, url, user } = await logInToSite(oneUnitSite({ security: 'compatible' }))
  const send = vi.spyOn(globalThis, 'fetch')
  main.trouble('no-answer', { action: 'software_rollback' })
  rollBackSoftware({ url, user }).catch(() => {})
  await expect.poll(() => main.commands('software_rollback')).toHaveLength(1)
  const requests = send.mock.calls.map(([, request]) => request)
  const order = requests.find((request) => `${request?.body}`.includes('software_rollback'))?.signal

  endLogin()
  main.log.length = 0
  await expect.poll(() => main.commands('read_units').length).toBeGreaterThan(1)
  expect(main.commands('read_units')[1]?.attributes).not.toHaveProperty('user')
  expect(order?.aborted).toBe(false)
  main.trouble('closed-connection', { action: 'read_units', times: Infinity })
  await expect.poll(() => order?.aborted).toBe(true)
})

test.each<Trouble>(['closed-connection', { status: 504 }])(
  'through the proxy, no read that fails (%o) breaks off an order',
  async (trouble) => {
    const { main, proxy, url } = await logInToSite(oneUnitSite({ security: 'compatible' }))
    onTestFinished(resetProxyConfig)
    setProxyConfig(proxy)
    const send = vi.spyOn(globalThis, 'fetch')
    main.trouble('no-answer', { action: 'software_rollback' })
    main.trouble(trouble, { action: 'read_units', times: Infinity })

    expect(await rollBackSoftware({ url, user: null })).toBe(false)
    const requests = send.mock.calls.map(([, request]) => request)
    const order = requests.findLast((request) => `${request?.body}`.includes('software_rollback'))
    expect(order?.signal?.aborted).toBe(false)
  },
)
