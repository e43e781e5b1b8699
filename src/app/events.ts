/** What happens on the app's bus, by name, with what each event carries. */
import type { ShortVideo } from '@/api/shortVideos'
import type { StoreDeliveryAddress } from '@/api/storeFreight'
import type { ChosenCoupon } from '@/components/localShops/checkout/coupon'
import type { FollowChange } from '@/components/localShops/mine/shops/following'
import type { MapPlace } from '@/core/mapService'
import type { Id } from '@/core/reply'
import type { ShopRemark } from '@/core/store'

declare module '@/kit/bus' {
  interface BusEvents {
    /** Whether the device is connected. */
    netWorkStatusChange: boolean
    /** The message server has taken the line. */
    wsLinkSuccess: void
    /** A frame's text. */
    receiveMsg: string
    /** The text of a chat message to the user's mall store. */
    receiveStoreMsg: string
    changeAccount: void
    /** The goods of the mall's checkout are paid. */
    goodsPaid: void

    // Videos and live rooms
    playShortVideo: void
    pauseShortVideo: void
    /** The back key: what plays closes its top popup. */
    hidePopup: void
    aboutMePopIsOpen: void
    aboutMePopIsClose: void
    delVideo: Id
    refreshLiveAboutMeVideoList: void
    likeOperate: Pick<ShortVideo, 'id' | 'userlike'>
    collectOperate: Pick<ShortVideo, 'id' | 'isCollect'>
    /** Videos that have lost the user's like, or left the collection, while they were watched. */
    unlikeIds: Id[]
    uncollectIds: Id[]
    /** A frame of a video, as a picture's address. */
    res: { frame: string }

    /** Goods that have come into a shop window or left it; none are named for the draft of a live. */
    addShopcase: Id[] | undefined
    delShopcase: Id[] | undefined

    // The place for which takeout, the life services and housing show what is near
    takeoutIndexLocation: void
    lifeServicesIndexLocation: void
    /** Take the device's position again. */
    reLocate: void
    addNewAddress: void

    // The address editor has saved an address, and waits for the page below to show it
    addressChoosePopupUpdateAddress: Id
    carAddressChoosePopupUpdateAddress: Id
    updateOrderAddressChoosePopupUpdateAddress: Id
    addressChoosePopupUpdateFinish: void

    // Choices for a checkout; those for a cart name the shop
    changeCoupon: ChosenCoupon
    carChangeCoupon: { selectCouponInfo: ChosenCoupon; shopId: Id }
    carPayNotesChange: ShopRemark
    updateOrderPayNotesChange: ShopRemark
    takeoutReceiveAddressChange: MapPlace

    /** The review that has got a follow-up. */
    appendCommentSuccessProdCommId: Id
    takeoutShopFollowed: FollowChange
    lifeServicesShopFollowed: FollowChange

    /** Goods of a seller, or a car, have been saved, mostly to wait for their review: what was sent of them; `prodId` is absent for new ones. */
    goodsSaved: { prodId?: Id; shopCategoryIds?: Id; status?: number; prodName?: string; pic?: string }

    // Choices of sellers
    chooseMyAddress: StoreDeliveryAddress
    /** A template of delivery fees. */
    chooseTemplate: { id: Id }

    // Used cars
    /** The city is empty where a region has none. */
    getProvince: { province: string; city: string }
    /** `series` and `carId` are the name and the id of the series. */
    getBrandSeries: { brandName: string; brandId: Id; series: string; carId: Id }
    getStreet: MapPlace
  }
}
