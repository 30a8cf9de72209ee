/** One label of a unit's graphic file: which point it shows, where, and how. */
export interface ProjectDataPoint {
  /** Empty as read from a file; absent when no unit lists the point. */
  name?: string
  /** The address of the unit that owns the point. */
  host: number
  /** The display flags, each 1 or 0. */
  iPointName: number
  iUnits: number
  iParameterName: number
  /** The font size in a unit view file, a size code in a local graphic. */
  iSize: number | '12'
  nodetype: number
  node: number
  mod: number
  point: number
  /** The place of a generic device's parameter in that device's list. */
  parmIndex: number
  /** The label's top-left corner, in pixels of the picture. */
  x: number
  y: number
  /** Above 0 for a parameter of a generic device. */
  generic_node: number
  /** These three only in unit view files. The colours are written "#rrggbb". */
  iAddress?: number
  iColor?: string
  iBackgroundColor?: string
  /** The data-point id, once a unit has been found to list the point. */
  paramId?: string
}

/** A point that no unit lists today. It has no rule, and must still survive a save. */
export interface UnmatchedPoint {
  cellId: string
  point: ProjectDataPoint
}

export const GENERIC_NODE_TYPE = 16
