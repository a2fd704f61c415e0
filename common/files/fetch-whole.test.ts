/*
 * Checks which failures are worth a second request: a body that breaks off is, a refusal isn't.
 */
import { expect, it, vi } from 'vitest'
import { fetchWhole } from './fetch-whole.ts'

/**
 * The status is OK, so the failure only shows when the body is read.
 */
const brokenOff = () =>
  new Response(new ReadableStream({ start: controller => controller.error(new TypeError('Lost')) }))

it.each([
  ['that breaks off once', [brokenOff(), new Response('Text')], 'Text', 2],
  ['that the server refuses', [new Response('No', { status: 404 })], null, 1],
])('asks no more than it must for an answer %s', async (_, answers, text, requestCount) => {
  const request = vi.spyOn(window, 'fetch').mockImplementation(async () => answers.shift()!)
  const body = await fetchWhole('/a', {}, response => response.text())
  expect([body, request.mock.calls.length]).toEqual([text, requestCount])
  request.mockRestore()
})
