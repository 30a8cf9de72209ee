import type { Translate } from '@/lib/text'
import { CopyWizardStep, RefrigLayoutStep } from '@/unit/menus/enumerations'
import type { WizardTab } from '@/unit/menus/wizardList'

export interface StepListEntry {
  title: string
  stepNumber: number
}

export function buildRefrigLayoutSteps(
  hidesGateways: boolean,
  tabs: readonly WizardTab[],
  t: Translate,
) {
  const { REFRIGERATION, SUMMARY, QD300, COMPRESSORS, SUCTION_GROUPS } = RefrigLayoutStep
  const hidden: string[] = [REFRIGERATION, SUMMARY, ...(hidesGateways ? [QD300] : [])]
  const titles = tabs
    .filter(({ index }) => !hidden.includes(index))
    .map(({ index, label = '' }) => {
      if (index === COMPRESSORS) return `${label}/Packs`
      return index === SUCTION_GROUPS ? t('t519') : label
    })
  return numbered(titles)
}

export function buildHvacLayoutSteps(t: Translate) {
  return numbered([t('t3355'), t('t3343'), t('t87')])
}

const COPY_TITLES = new Map<string, string>([
  [CopyWizardStep.SOURCE_CONTROLLER, 't3387'],
  [CopyWizardStep.SOURCE_SETTINGS, 't3388'],
  [CopyWizardStep.SOURCE_ALARMS, 't3389'],
  [CopyWizardStep.SOURCE_GRAPH, 't3390'],
  [CopyWizardStep.FILES, 't653'],
  [CopyWizardStep.PARAMETERS, 't941'],
  [CopyWizardStep.ALARMS, 't152'],
  [CopyWizardStep.GRAPH, 't3392'],
  [CopyWizardStep.DEVICES, 't3393'],
  [CopyWizardStep.COPY, 't486'],
])

export function buildCopyWizardSteps(tabs: readonly WizardTab[], t: Translate) {
  const titles = tabs
    .filter(({ index }) => index !== CopyWizardStep.INTRODUCTION)
    .map(({ index, label = '' }) => {
      const key = COPY_TITLES.get(index)
      return key ? t(key) : label
    })
  return numbered(titles)
}

function numbered(titles: readonly string[]): StepListEntry[] {
  return titles.map((title, position) => ({ title, stepNumber: position + 1 }))
}
