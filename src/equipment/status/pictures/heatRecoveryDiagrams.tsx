/*
 * Builds two diagrams of heat recovery, one that feeds a radiator and one that feeds a water tap.
 * Both spread the same height and media and draw the same circuit, and each adds the pipes on the
 * far side of the tank. The circuit comes last in each, so that its tank covers the ends of those
 * pipes.
 */
import { Compressor, PlateHeatExchanger, Pump, Radiator, WaterTap } from './apparatus'
import type { Diagram } from './drawing'
import { CheckValve, MotorValve, Pipe } from './piping'
import { WaterTank } from './vessels'

/** A valve leads the discharge gas through an exchanger, whose water a pump takes from a tank. */
const RECOVERY_CIRCUIT = (
  <>
    <Pipe carries="suctionGas" d="M32 120V200" arrows={[[32, 146, 'down']]} />
    <Pipe
      carries="dischargeGas"
      d="M32 200V280H280M190 280V200"
      arrows={[
        [130, 280, 'right'],
        [190, 246, 'up'],
      ]}
    />
    <Pipe
      carries="cooledGas"
      d="M280 200V280H400"
      arrows={[[400, 280, 'right']]}
      tees={[[280, 280]]}
    />
    <Pipe
      carries="warmWater"
      d="M190 200V76H520"
      arrows={[
        [240, 76, 'right'],
        [420, 76, 'right'],
      ]}
    />
    <Pipe carries="coldWater" d="M520 146H280V200" arrows={[[370, 146, 'left']]} />
    <Compressor at={[32, 200]} to="down" />
    <PlateHeatExchanger at={[235, 200]} />
    <CheckValve at={[280, 252]} to="down" />
    <MotorValve at={[190, 280]} to="left" isThreeWay />
    <Pump at={[440, 146]} to="left" />
    <WaterTank at={[524, 112]} width={76} height={124} />
  </>
)

/**
 * Leaving out the drawing in the type makes the compiler demand one from each diagram that spreads
 * this.
 */
const RECOVERY: Omit<Diagram, 'drawing'> = {
  height: 334,
  media: ['suctionGas', 'dischargeGas', 'cooledGas', 'warmWater', 'coldWater'],
}

/**
 * A closed loop: warm water leaves the tank near its top, at y 76, and returns from the radiator
 * to its lower part, at y 146.
 */
export const HEAT_RECLAIM_DIAGRAM: Diagram = {
  ...RECOVERY,
  drawing: (
    <>
      <Pipe carries="warmWater" d="M524 76H628V234H580" arrows={[[628, 150, 'down']]} />
      <Pipe carries="coldWater" d="M580 266H506V146" arrows={[[506, 210, 'up']]} />
      <Radiator at={[570, 250]} />
      {RECOVERY_CIRCUIT}
    </>
  ),
}

/**
 * An open path: cold water enters from the right through the check valve, and warm water leaves at
 * the tap.
 */
export const TAP_WATER_DIAGRAM: Diagram = {
  ...RECOVERY,
  drawing: (
    <>
      <Pipe carries="warmWater" d="M524 76H600" />
      <Pipe
        carries="coldWater"
        d="M634 230H524V146"
        arrows={[
          [612, 230, 'left'],
          [524, 200, 'up'],
        ]}
      />
      <WaterTap at={[606, 76]} />
      <CheckValve at={[570, 230]} to="left" />
      {RECOVERY_CIRCUIT}
    </>
  ),
}
