/*
 * Renders the schematics in a real browser and checks them in two ways. The first compares the
 * label and value of each card with a table, for ordinary records and for special rules such as
 * failed sensors. The second measures the laid-out cards at several window widths, with ordinary
 * and with overlong texts, and expects no overlap, overflow or cut text. Both go through `draw`,
 * and both find the cards by searching the whole document, so only one schematic may be mounted at
 * a time.
 */
import { createInstance } from 'i18next'
import type { ComponentType } from 'react'
import { I18nextProvider } from 'react-i18next'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ThemeProvider } from '@/design/foundation/theme/ThemeProvider'
import { defaultTheme } from '@/design/foundation/theme/theme'
import { i18nInstance, i18nOptions } from '@/runtime/messages/i18n'
import { CondenserSchematic } from './CondenserSchematic'
import { HeatReclaimSchematic } from './HeatReclaimSchematic'
import { HpControlSchematic } from './HpControlSchematic'
import { HvacSchematic } from './HvacSchematic'
import { ReceiverControlSchematic } from './ReceiverControlSchematic'
import type { SchematicProps } from './Schematic'
import { SuctionSchematic } from './SuctionSchematic'
import type { SchematicRecord } from './schematicLabel'
import { TapWaterSchematic } from './TapWaterSchematic'

// No two are alike, so a card that reads the wrong tag shows it.
// biome-ignore format: grouped by the plant they belong to
const READINGS = {
  ss: '-2.5 °C', po: '25.7 bar', pc: '61.2 bar', sd: '95.3 °C', running_cap: '58 %',
  sctntemp: '-12.4 °C', sctn: '2.6 bar', dsch: '12.9 bar', cap: '33 %',
  vhp: '35 %', pgc: '68.1 bar', sgc: '25.2 °C', shp: '24.3 °C', sc3: '15.1 °C',
  prec: '37.0 bar', trec: '3.1 °C', vrec: '40 %', reference: '55.0 °C', pump_status: 'On',
  shr2: '42.2 °C', shr3: '33.3 °C', shr4: '54.4 °C', shr8: '45.8 °C', v3hr: 'Open',
  stw2: '32.2 °C', stw3: '23.3 °C', stw4: '64.4 °C', stw8: '58.8 °C', v3tw: 'Closed',
}

type Fields = Partial<SchematicRecord>
/**
 * The last member maps each card's label to its text and has to be complete: a card too many fails
 * the test just like a missing one.
 */
type Case = [name: string, ComponentType<SchematicProps>, Fields, cards: Record<string, string>]

/**
 * In a case's fields this replaces the full `READINGS`, since records are merged by key and not
 * parameter by parameter. `only({})` thus stands for a device without any parameters.
 */
function only(readings: Record<string, string>) {
  return { parameters: Object.entries(readings).map(([tag, value]) => ({ tag, value })) }
}

/**
 * The cards that do not depend on `cntlByTemp`; each case adds its own card for the outlet.
 */
const CONDENSER = {
  Pc: '61.2 bar',
  Capacity: '58 %',
  Vhp: '35 %',
  'Sc3 ambient': '15.1 °C',
  Shp: '24.3 °C',
}
const BLANK_CONDENSER = { Pc: '-', Capacity: '-', Vhp: '-', 'Sc3 ambient': '-', Shp: '-' }
/**
 * Without the `Prec , Trec` card, whose joined text differs from case to case.
 */
const RECEIVER = { Vrec: '40 %', Vhp: '35 %', Shp: '24.3 °C', Pgc: '68.1 bar' }
const BLANK_RECEIVER = { Vrec: '-', Vhp: '-', Shp: '-', Pgc: '-' }
const RECOVERY = { Reference: '55.0 °C', 'Sd discharge gas': '95.3 °C' }

// biome-ignore format: a table reads best with few lines to a row
const SCHEMATICS: Case[] = [
  ['suction group', SuctionSchematic, { stype: '3' },
    { Ss: '-2.5 °C', Po: '25.7 bar', Pc: '61.2 bar', Sd: '95.3 °C', Capacity: '58 %' }],
  ['condenser by temperature', CondenserSchematic, { cntlByTemp: '1', value: '1 °C', ambient: '2 °C' },
    { ...CONDENSER, Sgc: '25.2 °C' }],
  ['condenser by pressure', CondenserSchematic, { cntlByTemp: '0' }, { ...CONDENSER, Pgc: '68.1 bar' }],
  ['HP control', HpControlSchematic, { type: 'HPCO' },
    { Vhp: '35 %', Shp: '24.3 °C', Sgc: '25.2 °C', Pgc: '68.1 bar', Prec: '37.0 bar' }],
  ['receiver control', ReceiverControlSchematic, { type: 'RECE' },
    { ...RECEIVER, 'Prec , Trec': '37.0bar , 3.1 °C' }],
  ['heat reclaim', HeatReclaimSchematic, {},
    { ...RECOVERY, 'Shr2 heat reclaim': '42.2 °C', 'Shr3 heat reclaim': '33.3 °C', 'Shr4 heat reclaim': '54.4 °C',
      'Shr8 heat reclaim': '45.8 °C', 'V3hr valve': 'Open', 'Heat reclaim pump': 'On' }],
  ['tap water', TapWaterSchematic, {},
    { ...RECOVERY, 'Stw2 tap water': '32.2 °C', 'Stw3 tap water': '23.3 °C', 'Stw4 tap water': '64.4 °C',
      'Stw8 tap water': '58.8 °C', 'V3tw valve': 'Closed', 'Tap water pump': 'On' }],
  ['HVAC unit', HvacSchematic, { ambient: '9.5 °C', returnt: '21.0 °C', supplyt: '16.5 °C', fanstatus: 'On at low speed' },
    { 'Ambient temperature': '9.5 °C', 'Return air': '21.0 °C', 'Supply air': '16.5 °C', Fan: 'On at low speed' }],
]

// biome-ignore format: a table reads best with few lines to a row
const RULES: Case[] = [
  ['a suction group of stype 4 reads its own tags, and sd', SuctionSchematic, { stype: '4' },
    { Ss: '-12.4 °C', Po: '2.6 bar', Pc: '12.9 bar', Sd: '95.3 °C', Capacity: '33 %' }],
  ['a failed sensor keeps its unit, a missing one shows a dash', SuctionSchematic, only({ ss: 'NaN °C', po: '', pc: '0' }),
    { Ss: '- °C', Po: '-', Pc: '0', Sd: '-', Capacity: '-' }],
  ['blanks around a value are no part of it', SuctionSchematic, only({ ss: '  2.0 °C', sd: ' ' }),
    { Ss: '2.0 °C', Po: '-', Pc: '-', Sd: '-', Capacity: '-' }],
  ['a condenser by temperature falls back on its fields', CondenserSchematic,
    { ...only({}), cntlByTemp: '1', value: '28.2 °C', ambient: '9.5 °C' },
    { ...BLANK_CONDENSER, Sgc: '28.2 °C', 'Sc3 ambient': '9.5 °C' }],
  ['any other condenser takes its value as the pressure', CondenserSchematic, { ...only({}), value: '13.0 bar' },
    { ...BLANK_CONDENSER, Pgc: '13.0 bar' }],
  ['a receiver without its pressure', ReceiverControlSchematic, { ...only({ trec: '3.1 °C' }), type: 'RECE' },
    { ...BLANK_RECEIVER, 'Prec , Trec': '- , 3.1 °C' }],
  ['a receiver without unit and temperature', ReceiverControlSchematic, { ...only({ prec: '37.0' }), type: 'RECE' },
    { ...BLANK_RECEIVER, 'Prec , Trec': '37.0 , -' }],
  ['an HVAC unit without duct sensors', HvacSchematic, {}, { 'Ambient temperature': '-', Fan: '-' }],
  ['an HVAC unit with one duct sensor', HvacSchematic, { supplyt: '16.5 °C' },
    { 'Ambient temperature': '-', Fan: '-', 'Supply air': '16.5 °C' }],
]

/**
 * Later spreads win: `changes` overrides the readings and the example's fields, but keeps what it
 * does not name, such as `stype` or `cntlByTemp`, so the same cards are drawn.
 */
async function draw([, Drawn, fields]: Case, changes: Fields = {}, messages = i18nInstance) {
  const screen = await render(
    <I18nextProvider i18n={messages}>
      <ThemeProvider theme={defaultTheme}>
        {/* What the page and the tile take of a phone's width. */}
        <div style={{ margin: 16 }}>
          <Drawn record={{ ...only(READINGS), ...fields, ...changes }} />
        </div>
      </ThemeProvider>
    </I18nextProvider>,
  )
  // Text has another width before its font has loaded, which would falsify the measurements.
  await document.fonts.ready
  return screen
}

const findCards = () => [...document.querySelectorAll('dl > div')]

test.each([...SCHEMATICS, ...RULES])('values: %s', async (...example) => {
  await draw(example)
  // One pair of label and value per card, the same shape that `Object.entries` gives below.
  const shown = findCards().map((card) => [...card.children].map((line) => line.textContent))
  // Sorted on both sides, because the cards stand in the order of the label tables and not in that
  // of the expectations.
  expect(shown.sort()).toEqual(Object.entries(example[3]).sort())
})

/** A language whose texts are half as long again, and has words that do not fit a card. */
async function wordyMessages() {
  // A separate instance, so that the shared one keeps its normal texts for the other tests.
  const messages = createInstance().use({
    type: 'postProcessor',
    name: 'lengthen',
    // Appended without a blank, so the last word itself grows and cannot wrap: `Fan` becomes
    // `Fanww`.
    process: (text: string) => text + 'w'.repeat(Math.ceil(text.length / 2)),
  })
  // Registering the processor is not enough; `postProcess` is what applies it to every text.
  await messages.init({ ...i18nOptions, lng: 'en', postProcess: 'lengthen' })
  return messages
}

const LONG = '-1234.56 psig'
/**
 * The fields beside `parameters` are for the HVAC unit, whose labels read the record directly.
 * `returnt` and `supplyt` must be filled, or their optional cards would not be drawn.
 */
const LONG_VALUES: Fields = {
  parameters: Object.keys(READINGS).map((tag) => ({ tag, value: LONG })),
  ...{ ambient: LONG, returnt: LONG, supplyt: LONG, fanstatus: 'Waiting for air flow proof' },
}

/**
 * Returns a sentence for every fault instead of a yes or no, so a failed comparison with the empty
 * list names the card, the fault and the window width.
 */
function findLayoutFaults() {
  const picture = page.getByRole('img').element()
  const cards = findCards()
  return cards.flatMap((card) => {
    const box = card.getBoundingClientRect()
    const covers = (other: Element) => {
      const { left, right, top, bottom } = other.getBoundingClientRect()
      // The length that both boxes share, negative if they lie apart. A card that ends at 110 and
      // another that starts at 109.7 share 0.3 px, which passes as rounding.
      const across = Math.min(right, box.right) - Math.max(left, box.left)
      const down = Math.min(bottom, box.bottom) - Math.max(top, box.top)
      // Boxes overlap only if they do so in both directions; cards side by side share their height
      // but no width. A card is not compared with itself.
      return other !== card && across > 0.5 && down > 0.5
    }
    // Checks that pass leave `false` in the list, and the `flatMap` after it drops them.
    return [
      cards.some(covers) && 'covers a card',
      covers(picture) && 'covers the picture',
      (box.left < 0 || box.right > innerWidth) && 'leaves the window',
      card.scrollWidth > card.clientWidth && 'is cut',
    ].flatMap((fault) => (fault ? `${card.textContent} ${fault} at ${innerWidth} px` : []))
  })
}

test.each(SCHEMATICS)('every card can be read at every width: %s', async (...example) => {
  for (const isWordy of [false, true]) {
    const screen = await (isWordy
      ? draw(example, LONG_VALUES, await wordyMessages())
      : draw(example))
    // Has to come before the measuring: with no cards there would be no faults either, and the
    // test would pass on an empty page.
    expect(findCards()).toHaveLength(Object.keys(example[3]).length)
    // The schematic stays mounted while the window shrinks, so it also has to adapt to a resize.
    for (const width of [1280, 768, 390, 320]) {
      await page.viewport(width, 800)
      expect(findLayoutFaults()).toEqual([])
      // Catches sideways scrolling caused by something other than a card.
      expect(document.documentElement.scrollWidth).toBeLessThanOrEqual(width)
    }
    // Otherwise the second round would find the cards and the picture of the first as well.
    await screen.unmount()
  }
})
