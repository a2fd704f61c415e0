/*
 * Builds password-protected OpenDocument archives in memory and opens them through `OfficeFiles`,
 * then hands bare `manifest:encryption-data` elements to `readFileEncryption` and a single block
 * to `decryptBlowfish`. `encrypted` takes the steps of decryption in reverse: it packs a part,
 * encrypts it and describes the method in the manifest. The tests of bare elements decrypt
 * nothing, since an unknown method or too costly a key throws as soon as the element is read.
 */
import { cbc } from '@noble/ciphers/aes.js'
import { sha1 } from '@noble/hashes/legacy.js'
import { pbkdf2 } from '@noble/hashes/pbkdf2.js'
import { sha256 } from '@noble/hashes/sha2.js'
import { deflateSync, strToU8, unzipSync, zipSync } from 'fflate'
import { expect, it } from 'vitest'
import { OfficeFiles } from '../../office-files.ts'
import { parseXml } from '../../xml/parse-xml.ts'
import { makeOdf } from '../testing/make-odf.ts'
import { decryptBlowfish } from './blowfish.ts'
import { readFileEncryption } from './file-encryption.ts'

const base64 = (bytes: Uint8Array) => btoa(String.fromCharCode(...bytes))

/** Encrypts a part of a file as usual programs do, though with fewer rounds. */
function encrypted(bytes: Uint8Array, password: string, part = 'content.xml'): Uint8Array {
  const files = unzipSync(bytes)
  const content = files[part] ?? strToU8('<module/>')
  // Packing comes before encryption, as `EncryptedOdf` marks what it has decrypted as deflated.
  const packed = deflateSync(content)
  const [salt, vector] = [new Uint8Array(16).fill(7), new Uint8Array(16).fill(9)]
  // PBKDF2 stretches the password's SHA-256 hash to 32 bytes, the key length of AES-256. Hash,
  // salt and count must agree with the manifest below, from which the reader derives its key.
  const key = pbkdf2(sha1, sha256(strToU8(password)), salt, { c: 10, dkLen: 32 })
  // The checksum covers packed bytes, and of these the first 1024 alone, because its type ends in
  // "1k".
  const manifest = `<manifest:manifest xmlns:manifest="urn:oasis:names:tc:opendocument:xmlns:manifest:1.0">
    <manifest:file-entry manifest:full-path="${part}" manifest:size="${content.length}">
    <manifest:encryption-data manifest:checksum-type="urn:x#sha256-1k" manifest:checksum="${base64(sha256(packed.subarray(0, 1024)))}">
    <manifest:algorithm manifest:algorithm-name="http://www.w3.org/2001/04/xmlenc#aes256-cbc" manifest:initialisation-vector="${base64(vector)}"/>
    <manifest:start-key-generation manifest:start-key-generation-name="http://www.w3.org/2000/09/xmldsig#sha256"/>
    <manifest:key-derivation manifest:key-derivation-name="PBKDF2" manifest:key-size="32" manifest:iteration-count="10" manifest:salt="${base64(salt)}"/>
    </manifest:encryption-data></manifest:file-entry></manifest:manifest>`
  // With the default part, the computed key replaces the plain `content.xml` above it. With
  // another part, that one stays readable.
  return zipSync({
    mimetype: [files.mimetype!, { level: 0 }],
    'content.xml': files['content.xml']!,
    [part]: [cbc(key, vector).encrypt(packed), { level: 0 }],
    'META-INF/manifest.xml': strToU8(`<!DOCTYPE manifest PUBLIC "a" "b.dtd">${manifest}`),
  })
}

it('opens an encrypted text with its password alone', async () => {
  const files = new OfficeFiles()
  const bytes = encrypted(makeOdf('text', { content: '<text:p>hidden</text:p>' }), 'ключ')
  await files.writeFile('a', bytes)
  // An empty password yields a key, too. Only the checksum of the decrypted bytes tells that it is
  // wrong.
  expect(await files.checkEncrypt('odt', 'a', '')).toBe(false)
  expect(await files.checkEncrypt('odt', 'a', 'ключ')).toBe(true)
  const result = await files.parse('odt', 'a', 'ключ')
  expect(await new Response(result!.payload).text()).toContain('hidden')
})

it('asks for no password where only macros have one', async () => {
  const files = new OfficeFiles()
  const text = makeOdf('text', { content: '<text:p>open</text:p>' })
  // Entries under `Basic/` are skipped when the manifest is read, so no encrypted file is left and
  // the document counts as open.
  await files.writeFile('a', encrypted(text, 'x', 'Basic/Library/Module.xml'))
  expect(await files.checkEncrypt('odt', 'a', '')).toBe(true)
})

const encryption = (content: string, attributes = '') =>
  parseXml(
    `<manifest:encryption-data xmlns:manifest="urn:oasis:names:tc:opendocument:xmlns:manifest:1.0" xmlns:loext="urn:org:documentfoundation:names:experimental:office:xmlns:loext:1.0" ${attributes}>
      <manifest:algorithm manifest:algorithm-name="x#aes256-cbc"/>${content}</manifest:encryption-data>`,
  )

it('makes no key that takes a minute, though neither its rounds nor its memory are many', () => {
  const read = (rounds: number, memory: number) => () =>
    readFileEncryption(
      encryption(
        `<manifest:key-derivation manifest:key-derivation-name="x#argon2id" loext:argon2-iterations="${rounds}" loext:argon2-memory="${memory}"/>`,
      ),
    )
  // 3 times 65,536 KiB makes 196,608, well below the limit of 2,097,152.
  expect(read(3, 65_536)).not.toThrow()
  // Both numbers are just within their own limits, but their product of 26,214,400 isn't.
  expect(read(100, 262_144)).toThrow('100 times over')
})

// The last case needs a checksum that isn't empty, or its hash would not be looked up at all.
it.each([
  [
    'hash of the password',
    '<manifest:start-key-generation manifest:start-key-generation-name="x#sha512"/>',
  ],
  ['key derivation', '<manifest:key-derivation manifest:key-derivation-name="PGP"/>'],
  ['checksum', '', 'manifest:checksum-type="x#sha512-1k" manifest:checksum="AAAA"'],
])('takes no other method for an unknown %s', (_, part, attributes = '') => {
  expect(() => readFileEncryption(encryption(part, attributes))).toThrow(/sha512|PGP/)
})

it('knows the cipher of older files', () => {
  const nothing = new Uint8Array(8)
  // Data of zeros comes out as the pad itself, so these bytes are the vector encrypted once.
  expect([...decryptBlowfish(nothing, nothing, nothing)]).toEqual([
    0x4e, 0xf9, 0x97, 0x45, 0x61, 0x98, 0xdd, 0x78,
  ])
})
