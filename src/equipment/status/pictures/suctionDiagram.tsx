import { AirCoil, Compressor, Enclosure, Evaporator } from './apparatus'
import type { Diagram } from './drawing'
import { CheckValve, ExpansionValve, Pipe } from './piping'
import { Separator } from './vessels'

/** Compressors in parallel, between the cases at the left and the condenser at the right. */
export const SUCTION_DIAGRAM: Diagram = {
  height: 280,
  media: ['suctionGas', 'dischargeGas', 'liquid', 'oil'],
  drawing: (
    <>
      <Enclosure d="M236 28H404V232H236Z" />
      <Pipe
        carries="suctionGas"
        d="M100 196H16V66H310M252 66V194H310M252 130H310"
        arrows={[
          [16, 130, 'up'],
          [180, 66, 'right'],
          [252, 98, 'down'],
        ]}
        tees={[
          [252, 66],
          [252, 130],
        ]}
      />
      <Pipe
        carries="dischargeGas"
        d="M310 66H624V196H540M388 66V194H310M388 130H310"
        arrows={[
          [388, 98, 'up'],
          [460, 66, 'right'],
          [624, 130, 'down'],
        ]}
        tees={[
          [388, 66],
          [388, 130],
        ]}
      />
      <Pipe
        carries="liquid"
        d="M540 196H450V258H190V196H100"
        arrows={[
          [390, 258, 'left'],
          [240, 258, 'left'],
        ]}
      />
      {[66, 130, 194].map((y) => (
        <g key={y}>
          <Compressor at={[310, y]} />
          <CheckValve at={[360, y]} />
        </g>
      ))}
      <Separator at={[136, 80]} width={32} height={64} holds={['suctionGas', 'liquid']} />
      <Separator at={[504, 80]} width={32} height={64} holds={['dischargeGas', 'oil']} />
      <Evaporator at={[100, 196]} />
      <AirCoil at={[540, 196]} fans={2} carries={['liquid', 'dischargeGas']} />
      <ExpansionValve at={[190, 228]} to="down" />
    </>
  ),
}
