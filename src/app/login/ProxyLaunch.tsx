import { useEffect, useEffectEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { Div, Span } from '@/design/foundation/styling/primitives'
import { keyframes, styled } from '@/design/foundation/styling/styled'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUnit } from '@/runtime/site/UnitProvider'
import { getProxiedAddress, type ProxyRecord } from '@/unit/session/proxyRecord'
import { FrameCard } from '../page-frame/FrameCard'
import { useLogin } from './useLogin'

/** Logs in by itself: the proxy knows the user by the link's token. */
export function ProxyLaunch({ proxy }: { proxy: ProxyRecord }) {
  const { t } = useTranslation()
  const { loginError } = useAuth()
  const { loadError } = useUnit()
  const login = useLogin()

  const launch = useEffectEvent((ip: string) => void login({ user: '', password: '', ip }))
  useEffect(() => {
    if (proxy.token) launch(getProxiedAddress(proxy))
  }, [proxy])

  return (
    <FrameCard textAlign="center">
      {loginError || loadError ? (
        <Div role="alert">
          <Div fontWeight="bold">{t('t3128')}</Div>
          {!proxy.ipAddress && <Div>{t('t3666')}</Div>}
          {!proxy.protocol && <Div>{t('t3667')}</Div>}
        </Div>
      ) : (
        <Div role="status" fontWeight="bold">
          {t('t3127')}
          <Ellipsis aria-hidden>.....</Ellipsis>
        </Div>
      )}
    </FrameCard>
  )
}

const Ellipsis = styled(Span)`
  display: inline-block;
  clip-path: inset(0);
  animation: ${keyframes`from { clip-path: inset(0 100% 0 0); }`} 1200ms steps(8) infinite;
`
