const STYLE = `
  @page { margin: 10mm; }
  body { margin: 1px; font: 9pt sans-serif; }
  table { width: 100%; border-collapse: collapse; text-align: center; }
  table, tr, th, td { border: 1px solid #333; }
  tr { break-inside: avoid; }
  th, td { padding: 1mm 2mm; }
  th { background: #0390fc; color: #fff; print-color-adjust: exact; -webkit-print-color-adjust: exact; }
`

let lastFrame: HTMLIFrameElement | undefined

/** Prints from a hidden frame. A browser offers `title` as the file name of a printout that is saved. */
export function printTable(
  title: string,
  columns: readonly { title: string }[],
  rows: readonly (string | undefined)[][],
) {
  // Not every browser tells when its print dialog is done with a frame, so it stays until the next.
  lastFrame?.remove()
  const frame = document.body.appendChild(document.createElement('iframe'))
  lastFrame = frame
  frame.setAttribute('aria-hidden', 'true')
  frame.tabIndex = -1
  frame.style.cssText = 'position: fixed; width: 0; height: 0; border: 0; visibility: hidden'

  const sheet = frame.contentDocument
  if (!sheet) return
  // Opened anew: Firefox would else replace the frame's first, empty document.
  sheet.open()
  sheet.write('<!doctype html>')
  sheet.close()

  const element = (tag: string, children: (Node | string)[]) => {
    const made = sheet.createElement(tag)
    made.append(...children)
    return made
  }
  const line = (tag: string, cells: readonly (string | undefined)[]) =>
    element(
      'tr',
      cells.map((text = '') => element(tag, [text])),
    )
  const titles = columns.map((column) => column.title)
  const body = rows.map((cells) => line('td', cells))
  sheet.head.append(element('title', [title]), element('style', [STYLE]))
  sheet.body.append(
    element('table', [element('thead', [line('th', titles)]), element('tbody', body)]),
  )
  frame.contentWindow?.print()
}
