import { expect, test } from 'vitest'
import { oneUnitSite } from '../../../simulator/sites/smallSites'
import { commandsOf, logInToSite } from '../../../testing/logInToSite'
import { type ListItemWrite, uploadNetworkNodes, writeConfigurationListItem } from './listWrite'

const item = { ef: '7', pnum: '12', dom: '3', token: '6|{Delay}', value: '5 s', fVal: '5.0' }
const device = { arg1: '2', arg2: '1', stype: '4', nodetype: '16', combo: '2', bpidx: '3' }
const parent = { li: '4', pnum: '80', bnum: '2', group: '1' }

async function send(write: Partial<ListItemWrite>) {
  const { main, url, user } = await logInToSite(oneUnitSite())
  main.trouble({ reply: '<resp error="0"><ival a="1">2</ival></resp>' })
  const reply = await writeConfigurationListItem({ url, user, menuId: '20059-0', item, ...write })
  return { reply, sent: commandsOf(main).join() }
}

test('a write names list, device, row, audit path, value and parent, in that order', async () => {
  const context = { device, parent, useparent: '1', group: '1', page: '2' }
  const change = { value: '6 s', ival: '6', fval: '6.0', extraAttributes: { audit1: 'Control' } }
  const { reply, sent } = await send({ ...context, ...change })
  expect(sent).toBe(
    'action=write_list tableaddress=20059 index=0 useparent=1 lang=eng isconfigure=1 version=C ' +
      'quillary_only=1 group=1 arg1=2 arg2=1 arg3=0 stype=4 nodetype=16 combo=2 configuretype=0 ' +
      'bpidx=2 enterfunc=7 pnum=12 domain=3 token=6|{Delay} audit1=Control value=6 s ival=6 ' +
      'fval=6.0 parentbnum=2 parentpnum=80 parentgroup=1 parentlistindex=4 page=2',
  )
  expect(reply.ival).toBe('2')
})

test.each<[string, Partial<ListItemWrite>, RegExp]>([
  ['no device', {}, /group=0 arg1=0 arg2=0 arg3=0 stype= nodetype=0 combo=0 .* bpidx=0 /],
  ['a food group', { device, combo: '37', arg1Override: '6' }, /arg1=6 .* nodetype=255 combo=37 /],
  ['a stray food group', { device, combo: '3', arg1Override: '6' }, /arg1=2 .* combo=3 /],
  ["the row's own node type", { device, item: { ...item, nodetype: '1' } }, / nodetype=1 /],
  ['no change', { parent }, / value=5 s fval=5.0$/],
  ['an empty change', { value: '', ival: '', fval: '' }, / value=5 s ival= fval=$/],
])('a write with %s', async (_, write, expected) => {
  expect((await send(write)).sent).toMatch(expected)
})

test('the upload of the nodes lets the unit poll again', async () => {
  const { main, url, user } = await logInToSite(oneUnitSite({ pollingSuspended: true }))
  await uploadNetworkNodes({ url, user })
  expect(main.record.pollingSuspended).toBe(false)
})
