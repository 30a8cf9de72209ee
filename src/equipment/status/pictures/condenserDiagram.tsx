import { AirCoil, Compressor } from './apparatus'
import type { Diagram } from './drawing'
import { AirArrow, MotorValve, Pipe } from './piping'
import { Receiver } from './vessels'

/** From the compressor through the condenser or gas cooler to the receiver. */
export const CONDENSER_DIAGRAM: Diagram = {
  height: 230,
  media: ['suctionGas', 'dischargeGas', 'cooledGas', 'liquid', 'outdoorAir'],
  drawing: (
    <>
      <Pipe carries="suctionGas" d="M36 228V160" arrows={[[36, 208, 'up']]} />
      <Pipe carries="dischargeGas" d="M36 160V104H240" arrows={[[104, 104, 'right']]} />
      <Pipe carries="cooledGas" d="M240 104H548" arrows={[[464, 104, 'right']]} />
      <Pipe carries="liquid" d="M548 104H600V220" arrows={[[600, 220, 'down']]} />
      <Compressor at={[36, 160]} to="up" />
      <AirCoil at={[240, 104]} fans={3} scale={1.3} carries={['dischargeGas', 'cooledGas']} />
      <path d="M144 130v34m-8 0h16M336 130v34m-8 0h16" />
      {[172, 308].map((x) => (
        <AirArrow key={x} at={[x, 156]} to="up" carries="outdoorAir" />
      ))}
      {[172, 308].map((x) => (
        <AirArrow key={x} at={[x, 28]} to="up" carries="outdoorAir" />
      ))}
      <MotorValve at={[548, 104]} />
      <Receiver at={[600, 162]} width={56} height={80} />
    </>
  ),
}
