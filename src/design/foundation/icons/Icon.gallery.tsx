import { Div } from '../styling/primitives'
import { colors } from '../theme/colors'
import { ICON } from './glyphs'
import { Icon } from './Icon'

const { VELTRONA, NOT_FOUND, ...SQUARE_GLYPHS } = ICON

export function SizesAndTurns() {
  return (
    <div className="gallery-row">
      <Icon glyph={ICON.DEFROST} size={16} />
      <Icon glyph={ICON.DEFROST} />
      <Icon glyph={ICON.DEFROST} size={48} color={colors.deepBlue[100]} />
      <Icon glyph={ICON.CHEVRON_DOWN} rotate={180} />
      <Icon glyph={ICON.CHEVRON_DOWN} rotate={-90} />
      <Icon glyph={ICON.BELL} title="Alarm" role="img" />
    </div>
  )
}

export function Symbols() {
  return (
    <div className="gallery-row">
      <Icon symbol="home" />
      <Icon symbol="ac_unit" size={32} weight="100" />
      <Icon symbol="ac_unit" size={32} />
      <Icon symbol="ac_unit" size={32} weight="700" color={colors.deepBlue[100]} />
      <Icon symbol="arrow_upward" rotate={90} />
    </div>
  )
}

export function LogosAndPictures() {
  return (
    <div className="gallery-row">
      <Div bg={colors.red[100]} color="white" lineHeight={0}>
        <Icon glyph={VELTRONA} size={208} viewBox="20 -100 350 350" />
      </Div>
      <Div bg={colors.red[100]} color="white" lineHeight={0} px="20px" py="10px">
        <Icon
          glyph={VELTRONA}
          viewBox="40 10 310 150"
          styles={{ root: { width: 80, height: 40 } }}
        />
      </Div>
      <Icon glyph={ICON.QUILLARY} size={96} color={colors.red[100]} />
      <Icon glyph={NOT_FOUND} size={280} viewBox="0 0 560 299" styles={{ root: { height: 150 } }} />
    </div>
  )
}

export function Glyphs() {
  return (
    <div className="gallery-row" style={{ alignItems: 'start' }}>
      {Object.entries(SQUARE_GLYPHS).map(([constant, glyph]) => (
        <Div key={glyph} width={72} fontSize="9px" textAlign="center" wordWrap="break-word">
          <Icon glyph={glyph} size={32} />
          <div>{constant}</div>
        </Div>
      ))}
    </div>
  )
}
