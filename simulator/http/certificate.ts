import { createPublicKey } from 'node:crypto'
import { generate } from 'selfsigned'

let shared: ReturnType<typeof createCertificate> | undefined

/** The one that every server of this process presents. */
export function getCertificate() {
  shared ??= createCertificate()
  return shared
}

/** Self-signed, like a real unit's; with a new key, unless one is given. */
export async function createCertificate(privateKey?: string) {
  const keyPair = privateKey
    ? {
        privateKey,
        publicKey: createPublicKey(privateKey).export({ type: 'spki', format: 'pem' }).toString(),
      }
    : undefined
  const { private: key, cert } = await generate([{ name: 'commonName', value: 'localhost' }], {
    keyType: 'ec',
    keyPair,
    algorithm: 'sha256',
    extensions: [
      {
        name: 'subjectAltName',
        altNames: [
          { type: 2, value: 'localhost' },
          { type: 7, ip: '127.0.0.1' },
        ],
      },
    ],
  })
  return { key, cert }
}
