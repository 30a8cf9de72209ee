import type { Diagram } from './drawing'
import { Air, Damper, DuctCoil, DuctFan, Filter } from './ducting'
import { AirArrow } from './piping'

/** An air handler: exhaust, mixing dampers, filter, cooling coil, heating coil and fan. */
export const HVAC_DIAGRAM: Diagram = {
  height: 210,
  media: ['returnAir', 'outdoorAir', 'supplyAir'],
  drawing: (
    <>
      <Air carries="returnAir" d="M4 113H84V95H96V24H150V95H172V185H84V167H4Z" />
      <Air carries="outdoorAir" d="M194 24H248V95H194Z" />
      <path d="M172 95H490V185H172Z" stroke="none" />
      <Air carries="supplyAir" d="M490 95H530L552 113H636V167H552L530 185H490Z" />
      <path
        d="M4 113H84V95H96V24M150 24V95H194V24M248 24V95H530L552 113H636M4 167H84V185H530L552 167H636"
        fill="none"
        strokeWidth={2.5}
      />
      <AirArrow at={[28, 140]} carries="returnAir" />
      <AirArrow at={[126, 140]} carries="returnAir" />
      <AirArrow at={[123, 42]} to="up" carries="returnAir" />
      <AirArrow at={[221, 42]} to="down" carries="outdoorAir" />
      <AirArrow at={[221, 118]} to="down" carries="outdoorAir" />
      <AirArrow at={[221, 156]} carries="returnAir" />
      <AirArrow at={[614, 140]} carries="supplyAir" />
      <Damper at={[123, 76]} to="up" blades={3} />
      <Damper at={[221, 76]} to="down" blades={3} />
      <Damper at={[172, 140]} blades={5} />
      <Filter at={[280, 140]} />
      <DuctCoil at={[336, 140]} />
      <DuctCoil at={[398, 140]} heats />
      <path d="M490 95V185" />
      <DuctFan at={[490, 140]} />
    </>
  ),
}
