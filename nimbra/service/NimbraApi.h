// The endpoints of the web service: path, request, reply.
#pragma once

#include <algorithm>

#include "nimbra/service/APIBase.h"

namespace nimbra {

// An endpoint's path below the host's service address.
template <size_t size>
struct APIAttribute {
  constexpr APIAttribute(const char (&api)[size]) { std::copy_n(api, size, Api); }
  char Api[size];
};

template <APIAttribute path, class Request, class Response>
struct Endpoint {
  using Query = APIBase<Request, Response>::Query;
  static Query CreateQuery() { return std::make_shared<APIBase<Request, Response>>(path.Api); }
};

namespace NimbraApi {

// The start of a course.
using Vembo_User_Zibbo_growning_Star =
    Endpoint<"vembos/user/zibbo_growing_star", RPC::Void, RPC::ZibboGrowingStar>;
using nimbra_kestovo_config = Endpoint<"nimbra/kestovo/config", RPC::Void, RPC::RES_VideoConfig>;
using vembos_download_presign_urls =
    Endpoint<"vembos/download/presign_urls", RPC::PresignUrlRequest, google::protobuf::ListValue>;

// The playground.
using Nimbra_Playground_End =
    Endpoint<"nimbra/playground_end", RPC::PlaygroundEnd_Request, RPC::Playground_Response>;
using Nimbra_Query_Playround_Ticket =
    Endpoint<"nimbra/query_playground_ticket", RPC::Void, RPC::Playground_Response>;
using Nimbra_Playground_Event =
    Endpoint<"nimbra/playground_event", RPC::PlaygroundEvent_Request, RPC::Playground_Response>;
using playground_new_year_get_award =
    Endpoint<"nimbra/playground_new_year_get_award", RPC::PlaygroundNewYearGetAwardRequest,
             RPC::PlaygroundNewYearGetAwardResponse>;
using playground_new_year_activity_info =
    Endpoint<"nimbra/playground_new_year_activity_info", RPC::Void,
             RPC::PlaygroundNewYearActivityInfoResponse>;

// First visits; the second takes the parameter "event_type".
using nimbra_playground_misc_event_add =
    Endpoint<"nimbra/playground_misc_event_add", RPC::RE_PlaygroundMiscEventAdd,
             RPC::RES_PlaygroundMiscEventAdd>;
using nimbra_playground_misc_event_get =
    Endpoint<"nimbra/playground_misc_event_get", RPC::Void, RPC::RES_PlaygroundMiscEventGet>;

// The wardrobe; the first takes the parameter "species_name".
using nimbra_skin_get_skins = Endpoint<"nimbra/skin/get_skins", RPC::Void, RPC::RES_GetSkin>;
using nimbra_skin_purchase_skin =
    Endpoint<"nimbra/skin/purchase_skin", RPC::RE_SkinPurchase, RPC::RES_SkinPurchase>;
using nimbra_skin_activate_skin =
    Endpoint<"nimbra/skin/activate_skin", RPC::RE_ActivateSkin, RPC::RES_ActivateSkin>;
using nimbra_user_get_ticket = Endpoint<"nimbra/user/get_ticket", RPC::Void, RPC::RES_GetTicket>;

// Served, but not called by the app of today.
using Vembo_User_Navi_Review_Res =
    Endpoint<"vembos/user/navi_review_res", RPC::Void, RPC::NaviReviewRes>;
using Vembo_User_Navi_Quiz_Res = Endpoint<"vembos/user/navi_quiz_res", RPC::Void, RPC::NaviQuizRes>;
using vembos_user_navi_quiz_res_v2 =
    Endpoint<"vembos/user/navi_quiz_res_v2", RPC::Void, RPC::NaviDataDataV2>;
using nimbra_activate_skin =
    Endpoint<"nimbra/activate_skin", RPC::ActivateSkinRequest, google::protobuf::ListValue>;
using nimbra_purchase_skin =
    Endpoint<"nimbra/purchase_skin", RPC::ActivateSkinRequest, RPC::PurchaseSkinResponse>;
using vembos_user_login = Endpoint<"vembos/user/login", RPC::LoginRequest, RPC::LoginResponse>;

}  // namespace NimbraApi
}  // namespace nimbra
