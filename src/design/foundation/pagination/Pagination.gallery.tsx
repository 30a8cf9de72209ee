import { useState } from 'react'
import { Pagination } from './Pagination'

export function FewPages() {
  return <Pagination total={42} />
}

export function ManyPages() {
  const [page, setPage] = useState(5)
  return (
    <div style={{ overflowX: 'auto' }}>
      <Pagination total={200} current={page} onChange={setPage} />
      <output>Page {page}</output>
    </div>
  )
}

export function LessItems() {
  return <Pagination total={200} defaultCurrent={3} showLessItems />
}

export function Disabled() {
  return <Pagination total={30} defaultCurrent={2} disabled />
}
