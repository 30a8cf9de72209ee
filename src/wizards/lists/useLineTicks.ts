import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { SwitchedBackError, useShowWriteFailure } from '@/configuration/rows/useSaveListItem'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import type { DeviceRecord } from '@/unit/devices/deviceRecord'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import { flipLine } from '@/unit/menus/wizardList'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { isXmlError, XmlError } from '@/unit/wire/xmlError'
import { useWizardSignal } from '../window/useWizardSignal'

interface LineTicksOptions {
  unit: UnitRecord
  menuId: string
  device?: DeviceRecord
  /** The unit's, as last read. */
  lines: readonly ConfigurationItem[]
  /** Nothing is written when this fails. */
  beforeWrite?: () => Promise<unknown>
  /** Ends when the caller has the unit's lines, or has failed to get them. */
  reread: () => Promise<unknown>
  /** The last read failed, so the lines are older than the ticks that the unit has accepted. */
  isStale?: boolean
}

interface Tick {
  /** The line that is written: a switch, or one such as "Select all". */
  item: ConfigurationItem
  page?: string
  /** The key of the switch; none for all of them, also those that a search or a page hides. */
  only?: string
  isTicked: boolean
}

/**
 * The ticks of a list whose lines the unit flips. They show at once, are written one after another,
 * and give way to the unit's own state when the last of them has been read back.
 */
export function useLineTicks(options: LineTicksOptions) {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const getSignal = useWizardSignal()
  const showFailure = useShowWriteFailure()
  const waiting = useRef<Tick[]>([])
  const isBehind = useRef(false)
  const [shown, setShown] = useState<readonly Tick[]>([])

  const write = useUserCommand(
    async ({ item, page }: Tick) => {
      const { unit, menuId, device } = options
      await options.beforeWrite?.()
      const isFlipped = await flipLine({
        url: getUnitUrl(url, unit),
        user,
        menuId,
        device,
        page,
        item,
      })
      if (!isFlipped) throw new XmlError({ code: 0, message: 't4770' })
    },
    {
      failureNotice: false,
      onSuccess: () => {
        isBehind.current = true
      },
      onFailure(error, tick) {
        showFailure(error, tick.item, options.unit)
        isBehind.current ||= !isXmlError(error)
        // Those that wait count on this flip: without it they could do the opposite of what was meant.
        const dropped = [tick, ...waiting.current.splice(0)]
        setShown((ticks) => ticks.filter((other) => !dropped.includes(other)))
      },
    },
  )
  const reread = useUserCommand(options.reread)

  const { run: drain, isRunning: isWriting } = useUserCommand(async () => {
    while (!getSignal().aborted) {
      const next = waiting.current.shift()
      if (next) await write.run(next)
      else if (!isBehind.current) return
      else {
        isBehind.current = false
        await reread.run()
      }
    }
  })

  const isTickedByUnit = (line: ConfigurationItem) => line.toggleVal === '1'
  function isTicked(line: ConfigurationItem) {
    const key = keyOf(line)
    return shown.findLast(({ only = key }) => only === key)?.isTicked ?? isTickedByUnit(line)
  }

  const giveWay = useEffectEvent(() => {
    const { lines, unit } = options
    const other = lines.find((line) => isTicked(line) !== isTickedByUnit(line))
    if (other) showFailure(new SwitchedBackError(), other, unit)
    setShown([])
  })
  const isSettled = shown.length > 0 && !isWriting && !options.isStale
  useLayoutEffect(() => {
    if (isSettled) giveWay()
  }, [isSettled])

  function add(tick: Tick) {
    waiting.current.push(tick)
    setShown((ticks) => [...ticks, tick])
    void drain()
  }

  const tick = (item: ConfigurationItem, page?: string) =>
    add({ item, page, only: keyOf(item), isTicked: !isTicked(item) })
  const tickAll = (item: ConfigurationItem, isTicked: boolean, page?: string) =>
    add({ item, page, isTicked })
  return { isTicked, tick, tickAll, isWriting }
}

function keyOf({ pnum, bnum, name }: ConfigurationItem) {
  return [pnum, bnum, name].join('/')
}
