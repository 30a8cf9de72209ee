import { AirCoil, Compressor } from './apparatus'
import type { Diagram } from './drawing'
import { MotorValve, Pipe } from './piping'
import { Receiver } from './vessels'

/** From the gas cooler and its bypass through the high-pressure valve into the receiver. */
export const HP_CONTROL_DIAGRAM: Diagram = {
  height: 260,
  media: ['suctionGas', 'dischargeGas', 'cooledGas', 'liquid', 'flashGas'],
  drawing: (
    <>
      <Pipe carries="suctionGas" d="M450 210H540" arrows={[[480, 210, 'right']]} />
      <Pipe
        carries="dischargeGas"
        d="M540 210H626V76H520M626 140H356V76"
        arrows={[
          [596, 210, 'right'],
          [626, 106, 'up'],
          [480, 140, 'left'],
        ]}
        tees={[[626, 140]]}
      />
      <Pipe carries="cooledGas" d="M520 76H170" arrows={[[226, 76, 'left']]} />
      <Pipe
        carries="liquid"
        d="M170 76H120V130M100 200V240H18"
        arrows={[
          [120, 96, 'down'],
          [18, 240, 'left'],
        ]}
      />
      <Pipe carries="flashGas" d="M80 130V76H18" arrows={[[18, 76, 'left']]} />
      <Compressor at={[540, 210]} />
      <AirCoil at={[524, 76]} fans={3} carries={['cooledGas', 'dischargeGas']} />
      <MotorValve at={[356, 76]} isThreeWay />
      <MotorValve at={[170, 76]} />
      <Receiver at={[100, 168]} width={76} height={112} />
    </>
  ),
}
