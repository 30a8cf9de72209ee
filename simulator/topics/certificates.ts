/*
 * Answers the commands that read, renew, request and upload a unit's certificate. The state of
 * each unit is one promise of a key with its certificate, which the commands await and two of them
 * replace. A signing request is signed with the current key, and an upload is accepted only if its
 * certificate fits that key, so the key must not change between the two. The request itself is
 * assembled byte by byte from nested DER elements.
 */
import { createPrivateKey, createPublicKey, sign, X509Certificate } from 'node:crypto'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { XmlAction, XmlTag } from '@/unit/wire/vocabulary'
import { createCertificate, getCertificate } from '../http/certificate'
import { perUnit, type Unit } from '../state'
import {
  Refusal,
  reply,
  required,
  requiredNumber,
  type Topic,
  withSystemAccess,
} from '../wire/command'
import { childrenNamed, element } from '../wire/xml'
import { leaveFile } from './files'

/** A new certificate is reported, but not presented: a browser that trusted the old one goes on. */
const stateOf = perUnit(() => ({ certificate: getCertificate() }))

/**
 * Both numbers go back in the error attribute of an ordinary reply from the upload, where the
 * other faults are thrown as refusals.
 */
const NOT_A_CERTIFICATE = 132
const NO_MATCHING_KEY = 133

export const certificates: Topic = {
  [XmlAction.READ_CERT_FILE]: async (unit) =>
    leaveFile(unit, 'server.crt', (await stateOf(unit).certificate).cert),

  [XmlAction.GENERATE_SSC_FILE]: withSystemAccess(async (unit) => {
    // The promise is stored before it settles, so a command that arrives meanwhile waits for the
    // new certificate instead of reading the old one.
    stateOf(unit).certificate = createCertificate()
    return leaveFile(unit, 'server.crt', (await stateOf(unit).certificate).cert)
  }),

  [XmlAction.GENERATE_CSR_FILE]: withSystemAccess(async (unit, command) => {
    const text = (tag: XmlTag) => childrenNamed(command, tag)[0]?.text
    const country = text(XmlTag.COUNTRY)
    const organization = text(XmlTag.ORGANIZATION)
    // The IP is used when there is no domain element at all.
    const host = text(XmlTag.DOMAIN) ?? text(XmlTag.IP)
    if (!country || !organization || !host) {
      throw new Refusal(XmlErrorCode.MISSING_DATA, 'Missing data')
    }
    const { key } = await stateOf(unit).certificate
    return leaveFile(unit, 'server.csr', signingRequest(key, country, organization, host))
  }),

  [XmlAction.UPLOAD_CERT_FILE]: withSystemAccess(async (unit, command) => {
    required(command, 'filename', XmlErrorCode.MISSING_FILENAME)
    const [part] = childrenNamed(command, XmlTag.B64)
    if (!part) throw new Refusal(XmlErrorCode.MISSING_ENCODED_FILE, 'Missing b64')
    // A certificate has to come whole in one piece, which is therefore both the first and the
    // last.
    if (command.attributes.index !== '1' || command.attributes.done !== '1') {
      throw new Refusal(XmlErrorCode.INVALID_FILE_LOAD_SEQUENCE, 'Invalid file load sequence')
    }
    const content = Buffer.from(part.text, 'base64')
    // The offset counts decoded bytes, not base64 characters: 1200 bytes travel as 1600 characters
    // and need offset 1200.
    if (requiredNumber(command, 'offset', XmlErrorCode.INVALID_OFFSET) !== content.length) {
      throw new Refusal(XmlErrorCode.DOES_NOT_MATCH_SIZE, 'Size does not match')
    }

    const cert = content.toString()
    const { key } = await stateOf(unit).certificate
    // Checked before anything is stored, so a refused upload leaves the present certificate in
    // place.
    const error = faultOf(cert, key)
    if (error) return element(XmlTag.RESP, { error }, 'Certificate refused')
    stateOf(unit).certificate = Promise.resolve({ key, cert })
    return reply()
  }),
}

/** What an authority would send back for the unit's signing request. */
export async function issueCertificate(unit: Unit) {
  const { key } = await stateOf(unit).certificate
  // Passes on the unit's current key, since an upload is refused unless the certificate matches
  // it.
  return (await createCertificate(key)).cert
}

/**
 * Text that cannot be parsed makes the constructor throw, which tells it apart from a readable
 * certificate for another key.
 */
function faultOf(pem: string, key: string) {
  try {
    return new X509Certificate(pem).checkPrivateKey(createPrivateKey(key))
      ? undefined
      : NO_MATCHING_KEY
  } catch {
    return NOT_A_CERTIFICATE
  }
}

enum Der {
  INTEGER = 0x02,
  BITS = 0x03,
  IDENTIFIER = 0x06,
  TEXT = 0x0c,
  SEQUENCE = 0x30,
  SET = 0x31,
  ATTRIBUTES = 0xa0,
}

/**
 * The encoded bodies in hex; der puts the tag and length in front.
 */
const OID = {
  country: '550406',
  organization: '55040a',
  commonName: '550403',
  ecdsaWithSha256: '2a8648ce3d040302',
}

/** PKCS #10, which neither Node nor the certificate package writes. */
function signingRequest(key: string, country: string, organization: string, host: string) {
  const identifier = (oid: string) => der(Der.IDENTIFIER, Buffer.from(oid, 'hex'))
  const name = (oid: string, value: string) =>
    der(Der.SET, der(Der.SEQUENCE, identifier(oid), der(Der.TEXT, Buffer.from(value))))
  // The part that gets signed: version 0, the subject, the public key and an empty attribute set.
  // The exported key is a complete DER element already and goes in unwrapped.
  const info = der(
    Der.SEQUENCE,
    der(Der.INTEGER, Buffer.of(0)),
    der(
      Der.SEQUENCE,
      name(OID.country, country),
      name(OID.organization, organization),
      name(OID.commonName, host),
    ),
    createPublicKey(key).export({ type: 'spki', format: 'der' }),
    der(Der.ATTRIBUTES),
  )
  // The zero byte says that no bits of the last byte are unused, as a bit string requires. The
  // signature covers exactly the bytes of info, so the same buffer must go into the request, and
  // the key must be an elliptic curve one to agree with the algorithm named below.
  const signature = der(Der.BITS, Buffer.of(0), sign('sha256', info, key))
  const algorithm = der(Der.SEQUENCE, identifier(OID.ecdsaWithSha256))
  const text = der(Der.SEQUENCE, info, algorithm, signature).toString('base64')
  // Each line gets its own break, the last one too, so the end marker follows directly: 100
  // characters become lines of 64 and 36.
  const lines = text.replace(/.{1,64}/g, '$&\n')
  return `-----BEGIN CERTIFICATE REQUEST-----\n${lines}-----END CERTIFICATE REQUEST-----\n`
}

function der(tag: Der, ...parts: Buffer[]) {
  const content = Buffer.concat(parts)
  const { length } = content
  // A length below 128 is its own single byte. Longer ones are preceded by a count: 200 gives 81
  // c8 and 300 gives 82 01 2c. Two bytes are the most written here, so content must stay below
  // 65,536 bytes.
  const longForm = length < 0x100 ? [0x81, length] : [0x82, length >> 8, length & 0xff]
  return Buffer.concat([Buffer.of(tag, ...(length < 0x80 ? [length] : longForm)), content])
}
