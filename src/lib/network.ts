const OCTET = String.raw`(?:25[0-5]|2[0-4]\d|[01]?\d\d?)`

export const NETWORK_PATTERNS = {
  /** Four octets; leading zeros are allowed. */
  IP: new RegExp(String.raw`^(?:${OCTET}\.){3}${OCTET}$`),
  /** One to four digits, or 10000 to 65535. */
  PORT: /^(?:\d{1,4}|[1-5]\d{4}|6[0-4]\d{3}|65[0-4]\d{2}|655[0-2]\d|6553[0-5])$/,
  /** Every run of white space, for `replace`. */
  SPACE: /\s+/g,
}
