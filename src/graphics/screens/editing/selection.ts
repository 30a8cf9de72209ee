import type { DisplayFlag } from '@/unit/graphics/model/Display'
import type { Rule, RuleStyles } from '@/unit/graphics/model/Rules'
import { allRulesShareDisplayFlag, allRulesShareStyle } from '@/unit/graphics/points/pointRules'

export enum DisplayCheckState {
  EMPTY = 0,
  SELECTED = 1,
  INTERMEDIATE = 2,
}

export function getDisplayCheckState(rules: readonly Rule[], flag: DisplayFlag) {
  if (!allRulesShareDisplayFlag(rules, flag)) return DisplayCheckState.INTERMEDIATE
  return rules[0]?.display[flag] ? DisplayCheckState.SELECTED : DisplayCheckState.EMPTY
}

/** What all the rules have, "" where none has any; nothing where they differ. */
export function getCommonStyle(rules: readonly Rule[], key: keyof RuleStyles) {
  return allRulesShareStyle(rules, key) ? (rules[0]?.styles[key] ?? '') : undefined
}

/** The browser's colour chooser takes only "#rrggbb"; stored rules also hold "#rgb". */
export function toLongHexColor(color = ''): string {
  const long = color.replace(/^#(.)(.)(.)$/, '#$1$1$2$2$3$3')
  return /^#[\da-f]{6}$/i.test(long) ? long.toLowerCase() : '#000000'
}
