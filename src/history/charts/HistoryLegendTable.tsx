import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { useIsExtraSmall } from '@/design/foundation/layout/useScreenSize'
import { styled } from '@/design/foundation/styling/styled'
import { Table } from '@/design/foundation/table/Table'
import type { TableColumnConfig } from '@/design/foundation/table/tableTypes'
import type { PageSeries } from '@/unit/history/samples'
import { type LegendRow, toLegendRows } from './legendRows'

interface HistoryLegendTableProps {
  pageData: readonly PageSeries[]
  /** Both by `param.id`. */
  colors: ReadonlyMap<string, string | undefined>
  zoomData: ReadonlyMap<string, readonly number[]>
}

const FIGURES = [
  ['interval', 't540'],
  ['min', 't541'],
  ['max', 't542'],
  ['avg', 't543'],
] as const

export function HistoryLegendTable({ pageData, colors, zoomData }: HistoryLegendTableProps) {
  const { t } = useTranslation()
  const isExtraSmall = useIsExtraSmall()
  const icon: TableColumnConfig<LegendRow> = {
    key: 'icon',
    title: ' ',
    width: '10%',
    render: () => <Icon glyph={ICON.GRAPH} size={20} />,
  }
  const columns: TableColumnConfig<LegendRow>[] = [
    // A phone needs the room for the names.
    ...(isExtraSmall ? [] : [icon]),
    {
      dataIndex: 'name',
      title: t('t76'),
      width: '30%',
      render: (name, { id }) => (
        <Name>
          <span style={{ background: colors.get(id) ?? '#000000' }} />
          {name}
        </Name>
      ),
    },
    ...FIGURES.map(([dataIndex, key]) => ({ dataIndex, title: t(key), width: '15%' })),
  ]
  const cell = { bg: 'transparent', ...(isExtraSmall && { px: '4px' }) }

  return (
    <div id="legendTable">
      <Table<LegendRow>
        columns={columns}
        dataSource={toLegendRows(pageData, zoomData, t)}
        rowKey="id"
        pagination={false}
        scroll={{ y: 250 }}
        styles={{ th: cell, td: cell }}
      />
    </div>
  )
}

const Name = styled('div')`
  display: flex;
  align-items: center;
  gap: ${({ theme }) => theme.spacing.xs}px;
  white-space: normal;

  & > span {
    flex: none;
    width: 20px;
    height: 20px;
    border-radius: 3px;
  }
`
