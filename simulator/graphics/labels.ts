import { NodeType } from '@/unit/devices/enumerations'
import { type Device, layOutDevices } from '../plant/layOutDevices'
import { CID } from '../plant/parameterList'
import { isMainValue } from '../plant/readings'
import type { UnitRecord } from '../records'
import type { Plan } from './pictures'

export interface LabelWish {
  /** Its main value is shown. A name that no unit has gives a point that no unit knows. */
  device: string
  /** The caption of the fixture that it lies on, if not the device's name. It then shows its name. */
  on?: string
  /** Written by a tool that knew neither colours nor addresses. */
  isOld?: boolean
}

export type Label = ReturnType<ReturnType<typeof labelMaker>>[number]

const UNKNOWN = { host: '0', nodetype: NodeType.NODETYPE_SI, node: '99', mod: '1', point: '7' }
const CAPTION_HEIGHT = 16

/** A wish that is only a name is that device's, on its own fixture. */
export function labelMaker(units: UnitRecord[]) {
  const devices = units.flatMap((unit, host) => layOutDevices(unit, host, 1))
  return (plan: Plan, list: (string | LabelWish)[]) => {
    const wishes = list.map((wish) => (typeof wish === 'string' ? { device: wish } : wish))
    return wishes.map((wish: LabelWish) => {
      const device = devices.find(({ record }) => record.name === wish.device)
      return {
        ...pointOf(device),
        ...middleOf(plan, wish, wishes),
        deviceName: wish.device,
        showsName: wish.on !== undefined,
        isOld: wish.isOld,
      }
    })
  }
}

function pointOf(device: Device | undefined) {
  const fields: Record<string, string> = device?.fields ?? UNKNOWN
  const { host, nodetype, node, mod, point, arg1, addr = '' } = fields
  const parameters = nodetype === NodeType.NODETYPE_GN ? (device?.model.parameters ?? []) : []
  const parmIndex = Math.max(0, parameters.findIndex(isMainValue))
  const parameter = parameters[parmIndex]
  const head = `${host}-${nodetype}-${node}-0-0-${mod}`
  const meterId = nodetype === NodeType.NODETYPE_EM ? `-${arg1}` : ''
  return {
    id: parameter
      ? `generic_${head}-0-0-0-${point}-${CID}-${parameter.vid}`
      : `misc_${head}-${point}${meterId}`,
    name: parameter?.name ?? device?.record.name ?? '',
    host: Number(host),
    /** In the order of the files' records. */
    address: [nodetype, node, mod, point].map(Number),
    addr,
    parmIndex,
  }
}

/** Labels that share a fixture stand side by side, under its caption. */
function middleOf({ fixtures }: Plan, wish: LabelWish, wishes: LabelWish[]) {
  const captionOf = ({ on, device }: LabelWish) => on ?? device
  const fixture = fixtures.find(([, , , , , caption]) => caption === captionOf(wish))
  if (!fixture) throw new Error(`The plan has no fixture named "${captionOf(wish)}"`)
  const [, x, y, width, height] = fixture
  const mates = wishes.filter((other) => captionOf(other) === captionOf(wish))
  return {
    x: x + (width * (mates.indexOf(wish) + 0.5)) / mates.length,
    y: y + (CAPTION_HEIGHT + height - 2) / 2,
  }
}
