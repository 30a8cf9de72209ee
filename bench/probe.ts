// Bundled on its own and run in the page: the built program does not hand out its functions.
import { type DeviceListReply, getDevices } from '@/unit/devices/deviceLists'
import { groupDevicesByType } from '@/unit/devices/deviceTrees'
import { readReply } from '@/unit/wire/reply'

declare global {
  var timeReplyHandling: typeof measure
}

globalThis.timeReplyHandling = measure

async function measure(text: string) {
  const stopWatching = watchTasks()
  const start = performance.now()
  const reply = (await readReply(text)) as DeviceListReply
  const parsing = performance.now() - start
  const longestTask = stopWatching()

  const devices = getDevices(reply).slice(0, 1000)
  const groupingStart = performance.now()
  groupDevicesByType('refrig', devices)
  return { parsing, longestTask, grouping: performance.now() - groupingStart }
}

/** The browser reports only tasks over 50 ms; the gaps between our own messages show shorter ones. */
function watchTasks() {
  const { port1, port2 } = new MessageChannel()
  let [last, longest] = [performance.now(), 0]
  const noteGap = () => {
    const now = performance.now()
    longest = Math.max(longest, now - last)
    last = now
  }
  port1.onmessage = () => {
    noteGap()
    port2.postMessage(null)
  }
  port2.postMessage(null)
  return () => {
    noteGap()
    port1.close()
    return longest
  }
}
