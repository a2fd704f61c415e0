/*
 * Holds the stepwise parser to `JSON.parse`: equal values at several step lengths, and a
 * SyntaxError for broken text.
 */
import { expect, it } from 'vitest'
import { parseJson } from './parse-json.ts'

function parse(text: string, stepLength: number) {
  const steps = parseJson(text, stepLength)
  let count = 0
  for (;;) {
    const { done, value } = steps.next()
    if (done) return { value, count }
    count += 1
  }
}

/**
 * The first text ends in a backslash and a quote, in JSON `\\\"`: three backslashes, an odd
 * number, so that quote must not end the text.
 */
const record = {
  text: 'brackets ]}, "quotes", a backslash \\ and one before a quote \\"',
  list: [1, -2.5e-3, true, null, [], {}, [[['deep']]], 'a'.repeat(50)],
  'a "key"': { inner: [{ a: 1 }, { a: 2 }] },
}

it.each([5, 20, 1000])('gives what JSON.parse gives, in steps of %d characters', stepLength => {
  const text = JSON.stringify(record)
  expect(parse(text, stepLength).value).toEqual(record)
  expect(parse(` ${JSON.stringify(record, null, 1)} `, stepLength).value).toEqual(record)
})

it('reads long lists member by member', () => {
  const rows = Array.from({ length: 10 }, (_, row) => ({ row }))
  // A row such as `{"row":0}` has 9 characters and is parsed whole after one pause; the record and
  // the list around the rows exceed 20 and add none.
  expect(parse(JSON.stringify({ rows }), 20)).toEqual({ value: { rows }, count: 10 })
})

it('never lets a key reach the prototype', () => {
  // A plain assignment to `__proto__` would set the prototype; here it has to become an ordinary
  // key.
  const { value } = parse('{"__proto__":{"isAdmin":true},"b":"a long text"}', 5)
  expect((value as { isAdmin?: true }).isAdmin).toBe(undefined)
  expect(Object.keys(value as object)).toEqual(['__proto__', 'b'])
})

it.each(['{"a":[1,2}', '[1,2', '{"a":1]', '{"a"', '[1] 2', '', '"open'])('refuses %s', text => {
  expect(() => parse(text, 3)).toThrow(SyntaxError)
})
