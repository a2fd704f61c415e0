/*
 * Runs the letter budget through whole decks of different lengths.
 */
import { expect, it } from 'vitest'
import { DeckLetters } from './deck-letters.ts'

it('has long slides share what a deck may hold, and leaves usual ones whole', () => {
  const deck = new DeckLetters(100)
  const rooms = Array.from({ length: 100 }, () => {
    const letters = deck.mostOn({ level: 'slide' })
    deck.spend({ letters })
    return letters
  })
  // Each full slide takes 250,000 beyond its usual 50,000, so the shared 10,000,000 is used up
  // after 40 slides.
  expect([rooms[0], rooms[30], rooms[99]]).toEqual([300_000, 300_000, 50_000])
})

it('leaves less for what all slides show the more of them there are', () => {
  const rooms = [1, 100, 5000].map(count => new DeckLetters(count).mostOn({ level: 'master' }))
  expect(rooms).toEqual([200_000, 100_000, 2000])
})
