/*
 * Holds the name key and the colour of each medium. Colours are functions of the palette, so they
 * follow the theme in use when they are called. Some media share a colour, such as cold water and
 * outdoor air.
 */
import type { Palette } from '@/design/foundation/theme/theme'

/**
 * Derived from the table's keys, which `satisfies` checks without widening them to string; a new
 * entry extends this type by itself.
 */
export type Medium = keyof typeof MEDIA

/** What pipes and ducts carry: the message key of its name, and its colour in every picture. */
export const MEDIA = {
  dischargeGas: { textId: 't4360', color: (palette) => palette.red[100] },
  cooledGas: { textId: 't4361', color: (palette) => palette.amber[100] },
  liquid: { textId: 't4362', color: (palette) => palette.turquoise[100] },
  flashGas: { textId: 't4363', color: (palette) => palette.purple[100] },
  suctionGas: { textId: 't4364', color: (palette) => palette.deepBlue[100] },
  oil: { textId: 't4369', color: (palette) => palette.yellow[100] },
  warmWater: { textId: 't4365', color: (palette) => palette.magenta[100] },
  coldWater: { textId: 't4366', color: (palette) => palette.blue[100] },
  outdoorAir: { textId: 't4367', color: (palette) => palette.blue[100] },
  returnAir: { textId: 't385', color: (palette) => palette.amber[100] },
  supplyAir: { textId: 't386', color: (palette) => palette.turquoise[100] },
} satisfies Record<string, { textId: string; color: (palette: Palette) => string }>
