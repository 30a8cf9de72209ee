import { expect, test } from 'vitest'
import { twoUnitSite } from '../../../simulator/sites/smallSites'
import { commandsOf, logInToSite } from '../../../testing/logInToSite'
import { readGroupList, readListAt, readListPage, readTable, readUnitList } from './lists'

test("each read of a menu reaches its unit with the attributes in the unit's order", async () => {
  const { main, annex, url, user, annexUnit } = await logInToSite(twoUnitSite())
  const context = { listcombo: '2', online: 1, page: 0, arg1: '', node: null, useparent: '0' }

  await readTable([url, annexUnit, 'store', '20085', user])
  const list = await readUnitList(url, annexUnit, '20085', '0', user, context, true)
  await readListPage([url, annexUnit, '20085', '0', user, 1])
  await readGroupList([url, annexUnit, '20085', '0', user, '3', '5', '16', '0'])
  await readListAt([url, '20085', '0', user, context])

  const head = 'lang=eng action=read_list table_name= tableaddress=20085 index=0'
  const marks = 'quillary_only=1 version=C'
  expect(commandsOf(annex)).toEqual([
    'lang=eng action=read_table table_name=store tableaddress=20085',
    `${head} useparent=0 page=0 arg1= listcombo=2 ${marks} session_update=no`,
    'lang=eng action=read_list quillary_only=1 table_name= tableaddress=20085 index=0 page=1 version=C',
    `${head} group=3 combo=5 nodetype=16 bpidx=0 ${marks}`,
  ])
  expect(commandsOf(main)).toEqual([`${head} useparent=0 page=0 arg1= ${marks}`])
  expect(list.items?.l).toContainEqual(expect.objectContaining({ value: 'Annex' }))
})
