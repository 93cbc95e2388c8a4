/*
 * Answers the home page's requests for sports and banners. Picture addresses start with the origin
 * of the request, so they fit the host name under which the client reached the sandbox.
 */
import { cabinetApi } from '@/serve/cabinet'
import { homeApi } from '@/serve/home'
import { broker, seller } from '../accounts'
import { answer } from '../answer'
import { sports } from '../sports'

// Sports and banners of the home page.

answer(cabinetApi.getSportsList, ({ origin }) =>
  sports.map((sport) => ({ ...sport, imgs: `${origin}/oss/userUpImage/sports/${sport.id}.jpg` })),
)

answer(homeApi.getBanner, ({ origin }) => {
  const picture = (n: number) => `${origin}/oss/userUpImage/banners/${n}.jpg`
  // How `bannerTarget` is read depends on its type: here a page path, two joined accounts, or a
  // picture.
  return {
    systemBanner: [
      { bannerImg: picture(0), bannerTarget: '/pages/appHome/quote/index', bannerTargetType: 4 },
      { bannerImg: picture(1), bannerTarget: `${broker},${seller}`, bannerTargetType: 2 },
      { bannerImg: picture(2), bannerTarget: picture(2), bannerTargetType: 5 },
    ],
  }
})
