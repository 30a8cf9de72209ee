import { cbc } from '@noble/ciphers/aes.js'
import { md5 } from '@noble/hashes/legacy.js'
import { concatBytes, randomBytes, utf8ToBytes } from '@noble/hashes/utils.js'
import { base64ToBytes, bytesToBase64, bytesToBinaryString } from './base64'

// The format of `openssl enc -aes-256-cbc -md md5 -a`. Its key derivation is weak by today's
// standard, but stored address books and other installations depend on it.
const HEADER = 'Salted__'
const SALT_LENGTH = 8

export function aesEncryptText(text: string, passPhrase: string): string {
  const salt = randomBytes(SALT_LENGTH)
  const encrypted = createCipher(passPhrase, salt).encrypt(utf8ToBytes(text))
  return bytesToBase64(concatBytes(utf8ToBytes(HEADER), salt, encrypted))
}

/** Fails when the text is damaged or was encrypted under another pass phrase. */
export function aesDecryptText(cipherText: string, passPhrase: string): string {
  const bytes = base64ToBytes(cipherText)
  if (bytesToBinaryString(bytes.subarray(0, HEADER.length)) !== HEADER) {
    throw new Error('Not an encrypted text')
  }
  const saltEnd = HEADER.length + SALT_LENGTH
  const cipher = createCipher(passPhrase, bytes.subarray(HEADER.length, saltEnd))
  return new TextDecoder('utf-8', { fatal: true }).decode(cipher.decrypt(bytes.slice(saltEnd)))
}

function createCipher(passPhrase: string, salt: Uint8Array) {
  const seed = concatBytes(utf8ToBytes(passPhrase), salt)
  const keyStart = md5(seed)
  const keyEnd = md5(concatBytes(keyStart, seed))
  const iv = md5(concatBytes(keyEnd, seed))
  return cbc(concatBytes(keyStart, keyEnd), iv)
}
