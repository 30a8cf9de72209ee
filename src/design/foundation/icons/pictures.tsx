const LINES = { fill: 'none', strokeLinecap: 'round', strokeLinejoin: 'round' } as const

/** The maker's name under an ice cube. It fills the view box "40 10 310 150". */
export function VeltronaGlyph() {
  return (
    <g {...LINES} strokeWidth={7}>
      <path strokeWidth={5} d="M195 20l22 12v26l-22 12-22-12V32zM173 32l22 12 22-12M195 44v26" />
      <path d="M48 90l15 44 15-44M113 90H92v44h21M92 111h17M128 90v44h20M149 90h30M164 90v44M193 134V90h12a12 12 0 0 1 0 25h-12m12 0 12 19M229 106a15 16 0 0 1 30 0v12a15 16 0 0 1-30 0zM274 134V90l25 44V90M312 134l15-44 15 44M317 122h20" />
    </g>
  )
}

/** The product's mark: a Q whose tail is a quill. */
export function QuillaryGlyph() {
  return (
    <>
      <path {...LINES} strokeWidth={7} d="M47 70.5A31 31 0 1 1 70.5 47" />
      <path
        stroke="none"
        d="M28 28c17 2 28 8 33 18l-7 1 9 5c1 3 1 6 0 8l17 20-20-17c-5 1-10 0-14-2l-1-8-5 5c-7-6-11-16-12-30z"
      />
    </>
  )
}

/** A display case with bare shelves, standing between two fours. For the view box "0 0 560 299". */
export function NotFoundGlyph() {
  return (
    <g {...LINES} strokeWidth={6}>
      <ellipse
        cx={280}
        cy={274}
        rx={264}
        ry={14}
        fill="currentColor"
        stroke="none"
        opacity={0.08}
      />
      <path strokeWidth={22} opacity={0.3} d="M128 258V92L36 212h122M494 258V92l-92 120h122" />
      <rect
        x={200}
        y={24}
        width={160}
        height={238}
        rx={14}
        fill="currentColor"
        fillOpacity={0.06}
      />
      <rect x={218} y={74} width={124} height={144} rx={6} fill="#fff" />
      <path d="M216 264v8M344 264v8M222 241h116M328 132v28" />
      <path strokeWidth={4} d="M280 37v24M269.6 43l20.8 12M269.6 55l20.8-12" />
      <path strokeWidth={4} opacity={0.3} d="M232 122h80M232 170h80M234 102l14-14M248 104l8-8" />
    </g>
  )
}
