import { later, perUnit, restart, type Unit } from '../state'

const ordersOf = perUnit(() => ({ count: 0 }))

/** For a command that restarts the unit. What it changes is there after the restart. */
export function orderRestart(unit: Unit, change = () => {}) {
  ordersOf(unit).count += 1
  const begin = () => {
    change()
    restart(unit)
  }
  const { restartDelay } = unit.record
  if (restartDelay) later(unit, restartDelay, begin)
  else begin()
}

export function countRestartOrders(unit: Unit) {
  return ordersOf(unit).count
}
