/** The three kinds of view that a user can create. */
export enum ViewKind {
  /** A view of the storage, whichever connector serves it. */
  REMOTE_VIEW_CLOUD = '1',
  /** A view file on the unit. */
  REMOTE_VIEW_SM = '2',
  /** A site graphic for the unit's own display. */
  LOCAL_VIEW = '3',
}

/** Where a listed view comes from. */
export enum ViewSource {
  SM_View = 'System Manager',
  /** Also when the storage lies on the unit. */
  Scada_View = 'Cloud',
}

/** Of the storage's top level; sub-views do not count. */
export const MAX_CLOUD_VIEWS = 15
/** Per unit, for local graphics and for unit view files alike. */
export const MAX_LOCAL_VIEWS = 5

export const GRAPHICS_ACCESS_AREA = 'graphics'
export const LIST_DIRECTORY_FILE = 'List_Directory.log'
export const UNIT_VIEW_FILE_PREFIX = 'sitefp'
/** Its group is the file's number. */
export const UNIT_VIEW_FILE_PATTERN = /sitefp(\d+).flp/
export const PROJECT_FILE_NAME = 'project.dpj'
export const LOCAL_VIEWS_EXPORT_NAME = 'Local-views'

export const SECURITY_LEVEL_PNUM = '9861'
export const SECURITY_LIST_INDEX = '4'

// The two label sizes of a local graphic: on G09 and G10 units, and on older ones.
export const LOCAL_FONT_SMALL_HM60A = '8'
export const LOCAL_FONT_LARGE_HM60A = '12'
export const LOCAL_FONT_SMALL = '12'
export const LOCAL_FONT_LARGE = '16'

// What follows the pixels of a `.viz` file, in bytes: marker, count, the records, closing zeros.
export const LOCAL_FILE_MARKER_SIZE = 4
export const LOCAL_FILE_COUNT_SIZE = 1
export const LOCAL_RECORD_SIZE = 14
export const LOCAL_FILE_END_SIZE = 2

export const BMP_HEADER_SIZE = 54
export const BMP_WIDTH = 792
/** Negative: the rows are stored from the top down. */
export const BMP_HEIGHT = -548
