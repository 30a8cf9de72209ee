/*
 * Small demonstrations of the layout parts, each of which can be drawn without properties.
 * `ClicksOutside` and `Menu` keep what has happened in state of their own and print it, while
 * `Measured` and `ScreenSize` print what they measure, so the outcome can be read off the page as
 * text. The layout tests draw several of them and look for these texts and test ids, so a changed
 * wording or id here breaks a test.
 */
import { useState } from 'react'
import { Div } from '../styling/primitives'
import { styled } from '../styling/styled'
import { Card } from './Card'
import { ClickOutside } from './ClickOutside'
import { Col, GridContainer, Row } from './Grid'
import { MenuDivider, MenuItem } from './MenuItem'
import { ResizeDetector } from './ResizeDetector'
import { useScreenSize } from './useScreenSize'

const Cell = styled(Div).attrs(({ theme }) => ({ p: 2, mb: 2, bg: theme.palette.divider }))``

export function Cards() {
  return (
    <div className="gallery-column">
      <Card header="Rack A" footer="Updated 14:07">
        Two suction groups, twelve cases
      </Card>
      <Card onRenderHeader={() => <Cell mb={0}>A header of its own</Cell>}>Without a bar</Card>
    </div>
  )
}

/**
 * Below `sm` the first column has a line to itself, and the two others share the next one equally.
 * From `sm` the third is hidden and the second fills its line; from `md` the first two stand side
 * by side. In the last row 8 columns of offset and 4 of width fill the whole twelve.
 */
export function Grid() {
  return (
    <GridContainer>
      <Row testId="row">
        <Col xs={12} md={6} testId="half">
          <Cell>xs 12, md 6</Cell>
        </Col>
        <Col xs testId="growing">
          <Cell>grows</Cell>
        </Col>
        <Col xs sm={false} testId="narrowOnly">
          <Cell>hidden from sm</Cell>
        </Col>
      </Row>
      <Row spacingSize="xxs">
        <Col spacingSize="xxs" xs={4} xsOffset={8} testId="offset">
          <Cell>offset 8</Cell>
        </Col>
      </Row>
    </GridContainer>
  )
}

export function ClicksOutside() {
  // Printed inside the watched area, so a click on the text itself must leave it unchanged.
  const [count, setCount] = useState(0)
  return (
    <ClickOutside width={200} onClickOutside={() => setCount(count + 1)}>
      <Cell>Clicks outside: {count}</Cell>
    </ClickOutside>
  )
}

export function Measured() {
  // `resize` works only where `overflow` is not visible. The outline takes no room, so the
  // measured size starts at exactly 300 by 80.
  return (
    <div
      data-testid="measured"
      style={{ width: 300, height: 80, resize: 'both', overflow: 'hidden', outline: '1px dashed' }}
    >
      <ResizeDetector>{({ width, height }) => `${width} by ${height}`}</ResizeDetector>
    </div>
  )
}

export function ScreenSize() {
  // A size begins above its width: 992 px is still `sm`, 993 px is `md`. Below 768 px the smallest
  // one, `sm`, is given as well.
  const { width, size, orientation, screenIsAtMost } = useScreenSize({ sm: 768, md: 992 })
  return `${width} px, ${size}, ${orientation}, ${screenIsAtMost('sm') ? 'at most' : 'above'} sm`
}

export function Menu() {
  // Neither item has a target, so both are keyboard stops: the second Tab reaches Delete.
  const [chosen, setChosen] = useState('nothing')
  return (
    <div className="gallery-column">
      <Card footer={`Chosen: ${chosen}`} styles={{ content: { p: 0 } }}>
        <MenuItem onClick={() => setChosen('export')}>Export</MenuItem>
        <MenuDivider />
        <MenuItem hoverBg="#F8E9E3" onClick={() => setChosen('delete')}>
          Delete
        </MenuItem>
      </Card>
    </div>
  )
}
