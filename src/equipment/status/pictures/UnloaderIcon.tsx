/** A piston in its cylinder, under the valve that unloads it. */
export function UnloaderIcon({ size, color }: { size: number; color: string }) {
  return (
    <svg viewBox="0 0 24 24" width={size} height={size} aria-hidden="true">
      <g fill="none" stroke={color} strokeWidth={1.5} strokeLinecap="round" strokeLinejoin="round">
        <path d="M6.5 17V7.5h11V17M12 7.5V4M9.5 4h5M12 14v4" />
        <path d="M9.5 11h5v3h-5Z" fill={color} />
        <circle cx={12} cy={19.5} r={1.5} />
      </g>
    </svg>
  )
}
