/** How often a configuration list is read again, in milliseconds. */
export enum ListRefreshInterval {
  DEFAULT = 2500,
  SINGLE_PAGE = 60000,
  HM60A_EQUIPMENT_PAGE = DEFAULT,
  HM60_EQUIPMENT_PAGE = 5000,
}

/** Path keys of pages. */
export enum PageKey {
  TIME = 'time',
  CALCULATIONS = 'calculations',
  POINTS = 'points',
  SENSORS = 'sensors',
  EQUIPMENT = 'equipment',
  DATABASE = '/system/database',
  GRAPH = 'graph',
}

/** The tables that the wizards read. */
export enum WizardTable {
  TABLE_REFRIG_SCAN = 'wiz_scan',
  TABLE_HVAC_SCAN = 'wiz_scan_hvac',
  TABLE_REFRIG_COPY = 'wiz_copy',
}

/** Positions in the flags of a circuit. */
export enum CircuitFlagIndex {
  IDX_IOCIRCUIT = 1,
  IDX_SUBCOOL = 2,
  IDX_MONITORING = 3,
}

/** Steps of the copy wizard. */
export enum CopyWizardStep {
  INTRODUCTION = '0',
  SOURCE_CONTROLLER = '1',
  SOURCE_SETTINGS = '2',
  SOURCE_ALARMS = '3',
  SOURCE_GRAPH = '4',
  FILES = '5',
  PARAMETERS = '6',
  ALARMS = '7',
  GRAPH = '8',
  DEVICES = '9',
  COPY = '10',
}

/** Steps of the refrigeration layout wizard. */
export enum RefrigLayoutStep {
  REFRIGERATION = '0',
  NETWORK = '1',
  QD300 = '2',
  DISCOVERY = '3',
  COMPRESSORS = '4',
  CIRCUITS = '5',
  SUCTION_GROUPS = '6',
  SUMMARY = '7',
}

/** Steps of the HVAC layout wizard. */
export enum HvacLayoutStep {
  NETWORK = '1',
  DISCOVERY = '2',
  HVAC = '3',
}

/** A query parameter; "true" on the page of a device whose board and point were just changed. */
export const isbdPtSelected = 'isbdPtSelected'
