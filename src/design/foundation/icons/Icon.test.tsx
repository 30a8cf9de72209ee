import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ICON } from './glyphs'
import { Icon } from './Icon'

const OWN_VIEW_BOXES: Record<string, string> = {
  [ICON.VELTRONA]: '40 10 310 150',
  [ICON.NOT_FOUND]: '0 0 560 299',
}

const canvas = () => document.querySelector('svg') as SVGSVGElement

test('every glyph has an artwork that lies inside its view box', async () => {
  const names = Object.values(ICON)
  await render(names.map((name) => <Icon key={name} glyph={name} viewBox={OWN_VIEW_BOXES[name]} />))
  const misfits = Array.from(document.querySelectorAll('svg')).filter((svg) => {
    const [art, box] = [svg.getBBox(), svg.viewBox.baseVal]
    const overhang = Math.max(
      box.x - art.x,
      box.y - art.y,
      art.x + art.width - box.x - box.width,
      art.y + art.height - box.y - box.height,
    )
    return overhang > 1 || Math.max(art.width, art.height) < 30
  })
  expect(misfits.map(({ id }) => id)).toEqual([])
  expect(new Set(names).size).toBe(200)
})

test.each([
  { props: {}, width: 24, height: 24 },
  { props: { size: 0 }, width: 32, height: 32 },
  { props: { size: 80, styles: { root: { height: [35, 40] } } }, width: 80, height: 40 },
  { props: { glyph: 'constructor', size: 16 }, width: 16, height: 16 },
])('the box of $props is $width by $height', async ({ props, ...size }) => {
  await render(<Icon glyph={ICON.CLOSE} {...props} />)
  expect(page.getByTestId('icon').element().getBoundingClientRect()).toMatchObject(size)
})

test('a title names the canvas; the artwork takes the colour and the turn', async () => {
  await render(<Icon glyph={ICON.BELL} title="Alarm" color="#ff0000" rotate={180} />)
  expect(canvas().id).toBe('Alarm')
  expect(canvas().getAttribute('viewBox')).toBe('0 0 84 84')
  expect(canvas().querySelector('title')?.textContent).toBe('bell')
  expect(getComputedStyle(canvas().lastElementChild as Element).fill).toBe('rgb(255, 0, 0)')
  expect(getComputedStyle(page.getByTestId('icon').element()).transform).toMatch(/^matrix\(-1,/)
})

test('an own drawing wins over a symbol, and nothing is drawn without any', async () => {
  const { container, rerender } = await render(<Icon symbol="home" onRender={() => 'own'} />)
  expect(container.innerHTML).toBe('own')
  await rerender(<Icon size={40} />)
  expect(container.innerHTML).toBe('')
})

test('the symbol font is fetched with the first symbol, which it draws as one glyph', async () => {
  const faces = () => {
    const used: string[] = []
    document.fonts.forEach(({ family, status }) => {
      if (family.includes('pelo-symbols') && status !== 'unloaded') used.push(family)
    })
    return used
  }
  const { rerender } = await render(<Icon glyph={ICON.CLOSE} />)
  expect(faces()).toEqual([])

  await rerender(<Icon symbol="thermostat" glyph={ICON.CLOSE} />)
  const ligatureWidth = () => page.getByText('thermostat').element().getBoundingClientRect().width
  await expect.poll(ligatureWidth, { timeout: 10_000 }).toBe(20)
  expect(faces()).toEqual(['pelo-symbols-300'])
  expect(document.querySelector('svg')).toBeNull()
})
