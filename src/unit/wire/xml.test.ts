/*
 * Pins down the XML exchanged with the unit in both directions: the text that a command becomes,
 * and what is made of the text that comes back. The groups follow the path of a reply, from
 * parsing through the judgement of `readReply` to the message shown for an `XmlError`. The tests
 * share no state and need no order. Many cases are tables of inputs, where a new edge case is one
 * more row.
 */
import { describe, expect, it } from 'vitest'
import { buildCmdXml } from './buildXml'
import { XmlErrorCode } from './errorCodes'
import { parseXml } from './parseXml'
import { readReply } from './reply'
import { translateXmlErrorCode, XmlError } from './xmlError'

describe('writing a command', () => {
  it('groups children by tag, indents them, and leaves out what is absent', () => {
    // The two `a` items come out together, ahead of `b`, although `b` stands between them. Null
    // and undefined attributes vanish, while 0 and '' are written. An item's value differs: the
    // number 0 gives the empty `<a/>`, and only the string '0' gives `<a>0</a>`.
    const text = buildCmdXml({
      attributes: { action: 'x', gone: null, missing: undefined, count: 0, empty: '' },
      items: [
        { tag: 'a', value: 0 },
        { tag: 'b', value: 'text', items: [{ tag: 'pt', attributes: { n: 1 } }] },
        { tag: 'a', value: '0' },
      ],
    })
    expect(text.split('\n')).toEqual([
      '<cmd action="x" count="0" empty="">',
      '  <a/>',
      '  <a>0</a>',
      '  <b>',
      '    text',
      '    <pt n="1"/>',
      '  </b>',
      '</cmd>',
    ])
  })

  it('escapes attributes and text each in their own way', () => {
    // A parser turns a raw tab or line break inside an attribute into a space, so these are
    // written as references there. In text they survive, except the carriage return, which would
    // be read back as a line feed. The emoji checks that a valid surrogate pair passes.
    const value = `&<>"'\t\n\r😀`
    expect(buildCmdXml({ attributes: { value }, items: [{ tag: 'a', value }] })).toBe(
      `<cmd value="&amp;&lt;>&quot;'&#x9;&#xA;&#xD;😀">\n  <a>&amp;&lt;&gt;"'\t\n&#xD;😀</a>\n</cmd>`,
    )
  })

  // A control character, half a surrogate pair and a noncharacter: XML 1.0 allows none of them,
  // not even as a reference, so escaping cannot help.
  it.each(['\u0001', '\ud83d', '\uffff'])('refuses %j without quoting the value', (character) => {
    const build = () => buildCmdXml({ attributes: { password: `secret${character}` } })
    // The lookahead makes the match fail if `secret` occurs in the message, so the error must name
    // the problem without the password.
    expect(build).toThrow(/^(?!.*secret).*XML forbids/)
  })
})

describe('parsing', () => {
  // Attributes and children share one object. A repeated name becomes an array in document order,
  // attribute first, and text beside other content is joined, trimmed and kept under `_`. Values
  // stay strings, so '045' keeps its zero. The `constructor` row fails if a property inherited
  // from Object is taken for an earlier value.
  it.each([
    ['<r a="045"><b> x </b><c/></r>', { a: '045', b: 'x', c: '' }],
    ['<r><b>1</b><c/><b n="2"/><b>3</b></r>', { b: ['1', { n: '2' }, '3'], c: '' }],
    ['<r a="1"> te<b/>xt <a>2</a></r>', { a: ['1', '2'], b: '', _: 'text' }],
    ['\n<?xml version="1.0"?><r>&lt;&#176;<![CDATA[<&>]]></r>\n', '<°<&>'],
    ['<r><constructor>1</constructor></r>', { constructor: '1' }],
  ])('reads %j', async (text, expected) => {
    expect(await parseXml(text)).toEqual({ r: expected })
  })

  it('takes "__proto__" as a name like any other', async () => {
    const { r } = await parseXml<{ r: object }>('<r><__proto__ error="0"/></r>')
    expect(Object.keys(r)).toEqual(['__proto__'])
    // `in` also searches the prototype. Had the element replaced the prototype of `r`, its
    // error="0" would read like a success code of the reply itself.
    expect('error' in r).toBe(false)
  })

  // The second row matters most: a reply cut off after its opening tag must not pass for a
  // success, although its code is already readable.
  it.each(['<r><a></r>', '<r error="0">', 'Not found', '<!DOCTYPE r [<!ENTITY a "b">]><r/>'])(
    'refuses %j',
    (text) => expect(parseXml(text)).rejects.toThrow(),
  )

  it('lets other work run while it reads megabytes, and loses nothing between the slices', async () => {
    // About 1 million characters in one text and 2.9 million in small elements, so that entities
    // and surrogate pairs can fall on the border between two slices.
    const b64 = 'QUJD'.repeat(250_000)
    const text = `<r><b64>${b64}</b64>${'<d name="Kühl &amp; 😀">1</d>'.repeat(100_000)}</r>`
    let otherWorkRan = false
    // A timer fires only when the parser gives up the thread for a full turn; awaiting settled
    // promises would not let it run.
    setTimeout(() => {
      otherWorkRan = true
    })
    const { r } = await parseXml<{ r: { b64: string; d: { name: string }[] } }>(text)
    expect(otherWorkRan).toBe(true)
    // Compared outside `expect`, so that a failure reports false and not a difference of a million
    // characters.
    expect(r.b64 === b64).toBe(true)
    expect(r.d.filter(({ name }) => name === 'Kühl & 😀')).toHaveLength(100_000)
  }, 20_000)
})

describe('judging a reply', () => {
  // The message is the first that has text: the reply's own text, its `message` element,
  // `error_msg`, then a generic one. Code 0 is still a refusal when the operation failed or a
  // nested `error` holds another code, and attributes on those elements must not hide that.
  it.each([
    ['<resp error="12" error_msg="c">a<message>b</message></resp>', 12, 'a'],
    ['<resp error="12" error_msg="c"><message id="1">b</message></resp>', 12, 'b'],
    ['<resp error="12" error_msg="c"><message/></resp>', 12, 'c'],
    ['<resp error="15"/>', 15, 'Xml error code (15)'],
    ['<resp error="0"><operation>Failed</operation></resp>', 0, 'Xml error code (0)'],
    ['<resp error="0"><operation a="1">Failed</operation></resp>', 0, 'Xml error code (0)'],
    ['<resp error="0"><error a="1">100</error></resp>', 100, 'Xml error code (100)'],
  ])('%s is a refusal', async (text, code, message) => {
    await expect(readReply(text)).rejects.toMatchObject({ name: 'XmlError', code, message })
  })

  // Without a code that is a whole number from 0 up, a reply is neither success nor refusal, so no
  // `XmlError` is due.
  it.each([
    '',
    ' \n',
    '<html/>',
    '<resp/>',
    '<resp error=""/>',
    '<resp error="x"/>',
    '<resp error="-1"/>',
  ])('%j is unexpected', (text) =>
    expect(readReply(text)).rejects.toThrow(new Error('Unexpected response')),
  )

  // Code 12 is let through and the reply returned, code 1 is not on the list, and a failed
  // operation is refused even with the allowed code.
  it('lets exactly the allowed codes pass, but never a failed operation', async () => {
    const options = { allowedErrorCodes: [XmlErrorCode.ALARM_REF] }
    expect(await readReply('<resp error="12"/>', options)).toEqual({ error: '12' })
    await expect(readReply('<resp error="1"/>', options)).rejects.toThrow(XmlError)
    await expect(readReply('<resp error="12" operation="Failed"/>', options)).rejects.toThrow(
      XmlError,
    )
  })

  // Parsing alone would give the array ['0', '0']; the caller still gets the single '0'.
  it('accepts the doubled code of read_configure_status', async () => {
    const text = '<resp action="read_configure_status" error="0"><error>0</error></resp>'
    expect(await readReply(text)).toMatchObject({ error: '0' })
  })

  it.each([
    [7, 'seven'],
    [100, 'hundred'],
    [15, 'from the unit'],
  ])('shows code %i as %j', (code, text) => {
    // Code 7 is padded to t2007 and 100 to t2100. Code 15 becomes t2015, which is not here, so the
    // translator returns the key itself; that counts as no text, and the unit's message is shown.
    const messages: Record<string, string> = { t2007: 'seven', t2100: 'hundred' }
    const translate = translateXmlErrorCode((key) => messages[key] ?? key)
    expect(new XmlError({ code, message: 'from the unit' }).displayError(translate)).toBe(text)
  })
})
