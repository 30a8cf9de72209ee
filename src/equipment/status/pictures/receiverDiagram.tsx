import { AirCoil, Compressor, Evaporator } from './apparatus'
import type { Diagram } from './drawing'
import { ExpansionValve, MotorValve, Pipe } from './piping'
import { Receiver } from './vessels'

/** The receiver sends its liquid to the cases, and its flash gas past them to the compressors. */
export const RECEIVER_DIAGRAM: Diagram = {
  height: 310,
  media: ['suctionGas', 'dischargeGas', 'cooledGas', 'liquid', 'flashGas'],
  drawing: (
    <>
      <Pipe
        carries="suctionGas"
        d="M180 62H32V160M140 246H76V62"
        arrows={[
          [120, 62, 'left'],
          [76, 160, 'up'],
          [32, 102, 'down'],
        ]}
        tees={[[76, 62]]}
      />
      <Pipe
        carries="dischargeGas"
        d="M32 160V290H456V216H540"
        arrows={[
          [32, 240, 'down'],
          [300, 290, 'right'],
          [456, 252, 'up'],
        ]}
      />
      <Pipe
        carries="cooledGas"
        d="M540 216H624V62H350"
        arrows={[
          [624, 130, 'up'],
          [524, 62, 'left'],
          [410, 62, 'left'],
        ]}
      />
      <Pipe
        carries="liquid"
        d="M350 62H302V120M280 200V246H140"
        arrows={[
          [302, 82, 'down'],
          [260, 246, 'left'],
        ]}
      />
      <Pipe carries="flashGas" d="M258 120V62H180" arrows={[[226, 62, 'left']]} />
      <Compressor at={[32, 160]} to="down" />
      <AirCoil at={[540, 216]} fans={2} carries={['dischargeGas', 'cooledGas']} />
      <Evaporator at={[148, 246]} />
      <ExpansionValve at={[229, 246]} />
      <MotorValve at={[350, 62]} />
      <MotorValve at={[180, 62]} />
      <Receiver at={[280, 160]} width={88} height={124} />
    </>
  ),
}
