/*
 * Joins each connector to the convertor whose payload it takes: the plain zip for the blob store,
 * and for the unit the Base64 pieces together with the size in bytes.
 */
import type { LoginUser } from '../../session/user'
import { type AzureConfig, AzureConnector } from './AzureConnector'
import { ChunkedZipViewConvertor, ZipViewConvertor } from './convertors'
import { ViewStorage } from './ViewStorage'
import { XmlConnector } from './XmlConnector'

export function openAzureStorage(key: string, config: AzureConfig) {
  return ViewStorage.initStorage(new AzureConnector(key, config), new ZipViewConvertor())
}

export function openXmlStorage(key: string, { user, url }: { user: LoginUser; url: string }) {
  return ViewStorage.initStorage(new XmlConnector(key, user, url), new ChunkedZipViewConvertor())
}
