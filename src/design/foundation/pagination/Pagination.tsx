import { type AriaAttributes, type AriaRole, type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../buttons/Button'
import { ICON } from '../icons/glyphs'
import { A, Ul } from '../styling/primitives'
import { styled } from '../styling/styled'
import { clampPage, pageCount, pageList } from './pageList'

export interface PaginationProps extends AriaAttributes {
  /** The mere presence of this property leaves the page to the owner. */
  current?: number
  defaultCurrent?: number
  pageSize?: number
  defaultPageSize?: number
  total?: number
  showLessItems?: boolean
  /** "2 / 5" between the arrows, in place of a button for each page. */
  simple?: boolean
  disabled?: boolean
  onChange?: (page: number, pageSize: number) => void
  itemRender?: (page: number, kind: 'page', element: ReactNode) => ReactNode
  role?: AriaRole
  testId?: string
}

export const DEFAULT_PAGE_SIZE = 10

export function Pagination(props: PaginationProps) {
  const {
    current: givenPage,
    defaultCurrent = 1,
    defaultPageSize = DEFAULT_PAGE_SIZE,
    pageSize = defaultPageSize,
    total = 0,
    showLessItems = false,
    simple,
    disabled,
    onChange,
    itemRender = (_page, _kind, element) => element,
    ...listProps
  } = props
  const { t } = useTranslation()
  const [ownPage, setOwnPage] = useState(defaultCurrent)
  const [knownSize, setKnownSize] = useState(pageSize)
  if (pageSize !== knownSize) {
    setKnownSize(pageSize)
    setOwnPage(clampPage(ownPage, total, pageSize))
  }
  if (total <= pageSize) return null

  const current = clampPage(givenPage ?? ownPage, total, pageSize)
  const count = pageCount(total, pageSize)
  const jump = showLessItems ? 3 : 5

  function handleChange(wanted: number) {
    const page = clampPage(wanted, total, pageSize)
    if (disabled || !Number.isInteger(page) || page === current) return
    if (!('current' in props)) setOwnPage(page)
    onChange?.(page, pageSize)
  }

  const control = (page: number) =>
    ({ small: true, variant: 'tertiary', tabIndex: 0, onClick: () => handleChange(page) }) as const

  const step = (page: number, label: string, rotate: number) => {
    const isImpossible = page < 1 || page > count
    return (
      <Button
        {...control(page)}
        {...(isImpossible && { disabled: true, tabIndex: -1, 'aria-disabled': true })}
        aria-label={label}
        iconProps={{ glyph: ICON.CHEVRON_DOWN, size: 16, rotate }}
      />
    )
  }

  return (
    <PageButtons {...listProps}>
      <li>{step(current - 1, t('t4001'), 90)}</li>
      {simple && <Position aria-live="polite">{`${current} / ${count}`}</Position>}
      {(simple ? [] : pageList(current, count, showLessItems)).map((item) => (
        <li key={item}>
          {typeof item === 'number' ? (
            <Button
              {...control(item)}
              active={item === current}
              aria-current={item === current ? 'page' : undefined}
            >
              {itemRender(item, 'page', <A>{item}</A>)}
            </Button>
          ) : (
            <Button
              {...control(item === 'jumpPrev' ? current - jump : current + jump)}
              aria-label={t(item === 'jumpPrev' ? 't4003' : 't4004')}
              iconProps={{ glyph: ICON.DOTS_HORIZONTAL, size: 16 }}
            />
          )}
        </li>
      ))}
      <li>{step(current + 1, t('t4002'), -90)}</li>
    </PageButtons>
  )
}

const Position = styled('li')`
  justify-content: center;
  min-width: 48px;
  font-variant-numeric: tabular-nums;
`

const PageButtons = styled(Ul)`
  display: flex;
  align-items: center;
  gap: ${({ theme }) => theme.spacing.xs}px;
  margin: 0;
  padding: 0;
  list-style: none;

  & > li {
    display: flex;
  }
`
