import { MODELS, type Model, OTHER_MODELS } from './models'

export type ListedRole = keyof typeof OTHER_MODELS

/** What a layout chooses from. Places have meaning: first what the unit runs by its own I/O. */
export const MODEL_LISTS: Record<ListedRole, (string | Model)[]> = {
  rack: ['I/O', 'No compressor', MODELS.rack, ...OTHER_MODELS.rack],
  case: ['Case', 'I/O', 'Subcooler', 'Monitoring', MODELS.case, ...OTHER_MODELS.case],
  hvac: ['AHU', 'RTU', MODELS.hvac, ...OTHER_MODELS.hvac],
}

export function entryText(entry: string | Model) {
  return typeof entry === 'string' ? entry : `${entry.modelname} ${entry.ordernum}`
}
